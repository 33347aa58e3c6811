/*
 * Lays out a title in the middle of a bar, with a back arrow and a close button on request. It
 * keeps no state: texts, colours and handlers all come from the caller.
 */
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { inOneLine } from '../platform/longText';
import { BackArrow } from './BackArrow';
import { CloseButton } from './CloseButton';
import { centeredRow, font, fullHeight, titleLines } from './styles';

type Properties = {
  title?: string;
  color?: string;
  onBack?: () => void;
  /**
   * This alone decides whether the arrow appears: `onBack` without it draws nothing. The close
   * button needs just `onClose`.
   */
  hasBack?: boolean;
  onClose?: () => void;
  style?: StyleProp<ViewStyle>;
};

/** What the titles of screens and panels have in common. */
export const TitleBar = ({ title, color, onBack, hasBack, onClose, style }: Properties) => {
  // A missing or empty title still renders its Text, but without the heading role, so no empty
  // heading is announced.
  return (
    <View style={[styles.bar, style]}>
      {hasBack && <BackArrow onPress={onBack} style={styles.back} />}
      <Text role={title ? 'heading' : undefined} numberOfLines={titleLines(title)} style={[styles.title, { color }]}>
        {title && inOneLine(title)}
      </Text>
      {onClose && <CloseButton color={QM_GREEN} size={28} style={styles.close} onPress={onClose} />}
    </View>
  );
};

/**
 * Common to both buttons, which then differ in the edge they are pinned to.
 */
const button = { ...fullHeight, paddingHorizontal: 15 } satisfies ViewStyle;

const styles = StyleSheet.create({
  bar: {
    ...centeredRow,
    justifyContent: 'center',
    minHeight: 58,
    // The buttons lie beside the title, which stays in the middle.
    paddingHorizontal: 62,
    paddingVertical: 15,
    borderBottomWidth: 1,
    borderColor: 'rgba(255,255,255,0.3)',
  },
  title: { flexShrink: 1, minWidth: 0, ...font.BOLD, fontSize: 20, textAlign: 'center' },
  back: { ...button, start: 0 },
  close: { ...button, end: 0 },
});
