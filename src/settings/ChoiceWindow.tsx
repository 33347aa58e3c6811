/*
 * Puts a titled frame with a scrolling radio group in the middle of a modal window. The rows come
 * in as children, so the owner keeps the choice and the visibility.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelect } from '../store/hooks';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { ModalWindow } from '../ui/ModalWindow';
import { Box } from '../ui/modal/frame';

/**
 * Without onRequestClose the frame still gets a close handler, but it does nothing, so the window
 * stays until its owner hides it.
 */
type Properties = { title: string; visible: boolean; backdrop?: string; onRequestClose?: () => void; children: ReactNode };

/** A framed list of which one row is chosen. */
export const ChoiceWindow = ({ title, visible, backdrop, onRequestClose, children }: Properties) => {
  const theme = useSelect((state) => state.theme);
  return (
    <ModalWindow visible={visible} backdrop={backdrop} onRequestClose={onRequestClose} accessibilityLabel={title}>
      <ClearOfTalk style={styles.window}>
        <View style={styles.middle}>
          <Box label={title} theme={theme} onClose={() => onRequestClose?.()}>
            <ScrollView role="radiogroup">{children}</ScrollView>
          </Box>
        </View>
      </ClearOfTalk>
    </ModalWindow>
  );
};

const styles = StyleSheet.create({ window: { padding: 10 }, middle: { flex: 1, justifyContent: 'center' } });
