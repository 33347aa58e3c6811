import { useMemo, type ComponentType } from 'react';
import { useWindowDimensions } from 'react-native';

type WindowSize = { width: number; height: number };

/** Gives a component a `style` that is made from the size of the window, and again when that changes. */
export const withDynamicStyles = <Style, Properties extends { style: Style }>(
  Component: ComponentType<Properties>,
  factory: (window: WindowSize) => Style,
) => {
  const Styled = (properties: Omit<Properties, 'style'>) => {
    const { width, height } = useWindowDimensions();
    const style = useMemo(() => factory({ width, height }), [width, height]);
    return <Component {...(properties as Properties)} style={style} />;
  };
  return Styled;
};
