import { Pressable, StyleSheet, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';

type Properties = Omit<PressableProps, 'style'> & { style?: StyleProp<ViewStyle> };

/** A button of any look, which dims while it is pressed. */
export const Touch = ({ style, ...touch }: Properties) => (
  <Pressable role="button" {...touch} style={({ pressed }) => [style, pressed && styles.pressed]} />
);

const styles = StyleSheet.create({ pressed: { opacity: 0.4 } });
