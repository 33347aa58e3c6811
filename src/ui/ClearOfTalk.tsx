import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { TALK_TOP, useTalkButton, useTalkSide } from './talkButton';

/** Holds what must not lie under the talk button: it ends above the button, or beside it where that stands at the end. */
export const ClearOfTalk = ({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) => {
  const hasTalkButton = useTalkButton();
  const paddingEnd = useTalkSide();
  return (
    <View style={[styles.content, style, !!paddingEnd && { paddingEnd }]}>
      {children}
      {hasTalkButton && !paddingEnd && <View style={styles.above} />}
    </View>
  );
};

const styles = StyleSheet.create({
  content: { flex: 1 },
  // Above a keyboard there may be less room; a list gives way first.
  above: { flexShrink: 0.01, flexBasis: TALK_TOP.window },
});
