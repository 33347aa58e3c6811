import { Text, type TextProps } from 'react-native';
import { inOneLine } from './longText';

/** One line. A text that is too long is cut in its middle: many names differ only at their end. */
export const MiddleText = ({ children = '', ...properties }: TextProps & { children?: string }) => (
  <Text numberOfLines={1} ellipsizeMode="middle" {...properties}>
    {inOneLine(children)}
  </Text>
);
