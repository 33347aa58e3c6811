import RenderHTML from '@native-html/render';
import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import type { HtmlViewProps } from './htmlViewTypes';

const selectable = { selectable: true };

/** Markup from somewhere else, which has to be cleaned before. */
export const HtmlView = ({ html, color, fontSize, onLink }: HtmlViewProps) => {
  const { width } = useWindowDimensions();
  const source = useMemo(() => ({ html }), [html]);
  const baseStyle = useMemo(() => ({ color, fontSize }), [color, fontSize]);
  const renderers = useMemo(() => ({ a: { onPress: (_: unknown, link: string) => onLink(link) } }), [onLink]);
  return <RenderHTML contentWidth={width} source={source} baseStyle={baseStyle} defaultTextProps={selectable} renderersProps={renderers} />;
};
