import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelect } from '../store/hooks';
import { useBackKey } from '../ui/backKey';
import { CloseButton } from '../ui/CloseButton';
import { absMiddle } from '../ui/styles';
import { TALK_TOP, useBelowTalk, useTalkButton, useTalkSide } from '../ui/talkButton';
import { useIsAcross } from '../ui/useIsAcross';

type Properties = {
  onClose: () => void;
  /** The back key, where it does not do what the cross does. */
  onBack?: () => void;
  children: ReactNode;
  fields: ReactNode;
};

/** A new file, and what is asked about it: below it, or beside it when the phone is held across. */
export const Sheet = ({ onClose, onBack = onClose, children, fields }: Properties) => {
  const theme = useSelect((current) => current.theme);
  const isAcross = useIsAcross();
  const talks = useTalkButton();
  const paddingEnd = useTalkSide();
  const [height, setHeight] = useState<number>();
  useBelowTalk(isAcross ? undefined : height);
  useBackKey(onBack);
  return (
    <View style={styles.sheet}>
      <CloseButton color={theme.iconColor} size={20} style={styles.close} onPress={onClose} />
      <View style={[styles.content, isAcross && styles.across, { paddingEnd }]}>
        <View style={styles.preview}>{children}</View>
        {talks && !isAcross && <View style={styles.talk} />}
        {fields && (
          <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)} style={[styles.fields, isAcross && styles.beside]}>
            {fields}
          </View>
        )}
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: '#000' },
  close: { alignSelf: 'flex-end', width: 60, height: 50 },
  content: { flex: 1 },
  across: { flexDirection: 'row' },
  // Above a keyboard there is less room.
  talk: { flexShrink: 1, flexBasis: TALK_TOP.tab },
  preview: { ...absMiddle, gap: 16 },
  fields: { gap: 8, padding: 12 },
  beside: { flex: 0.5, justifyContent: 'flex-end' },
});
