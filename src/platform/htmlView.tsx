import RenderHTML from '@native-html/render';
import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import type { HtmlViewProps } from './htmlViewTypes';

const selectable = { selectable: true };

/** Markup from somewhere else, which has to be cleaned before. */
export const HtmlView = ({ html, color, linkColor, fontFamily, fontSize, onLink }: HtmlViewProps) => {
  const { width } = useWindowDimensions();
  // A change of any of these makes the library read the markup again.
  const source = useMemo(() => ({ html }), [html]);
  const fonts = useMemo(() => [fontFamily], [fontFamily]);
  const baseStyle = useMemo(() => ({ color, fontFamily, fontSize }), [color, fontFamily, fontSize]);
  const tagsStyles = useMemo(() => ({ a: { color: linkColor, textDecorationColor: linkColor } }), [linkColor]);
  const renderersProps = useMemo(() => ({ a: { onPress: (_: unknown, link: string) => onLink(link) } }), [onLink]);
  return (
    <RenderHTML
      contentWidth={width}
      defaultTextProps={selectable}
      systemFonts={fonts}
      source={source}
      baseStyle={baseStyle}
      tagsStyles={tagsStyles}
      renderersProps={renderersProps}
    />
  );
};
