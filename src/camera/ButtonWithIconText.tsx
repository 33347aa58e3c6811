/*
 * Puts a text under an IconButton's icon and lets that text serve as the accessibility label
 * unless another is given. A caller's iconColor replaces the green, as it is spread later.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, Text, type StyleProp, type TextStyle } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { IconButton } from '../ui/IconButton';
import { font } from '../ui/styles';

/**
 * Children are left out because the text takes their place.
 */
type Properties = Omit<ComponentProps<typeof IconButton>, 'accessibilityLabel' | 'children'> & {
  text: string;
  textStyle?: StyleProp<TextStyle>;
  /** Where the text alone says too little. */
  accessibilityLabel?: string;
};

/** An icon with a word under it. */
export const ButtonWithIconText = ({ text, textStyle, btnStyle = styles.button, accessibilityLabel = text, ...icon }: Properties) => (
  <IconButton iconColor={QM_LIGHT_GREEN} {...icon} btnStyle={btnStyle} accessibilityLabel={accessibilityLabel}>
    <Text style={[styles.text, textStyle]}>{text}</Text>
  </IconButton>
);

const styles = StyleSheet.create({
  button: { alignItems: 'center', width: 60 },
  text: { marginTop: 5, color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: 12, textAlign: 'center' },
});
