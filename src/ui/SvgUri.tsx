import { View, type StyleProp, type ViewStyle } from 'react-native';
import type { SvgProps } from 'react-native-svg';
import { onDemand } from './onDemand';
import { createDrawing } from './svgDrawing';

const PlainDrawing = createDrawing((root) => root);
const StyledDrawing = onDemand(async () => (await import('./StyledDrawing')).StyledDrawing);

type Props = Omit<SvgProps, 'style'> & { svgXmlData?: string | null; style?: StyleProp<ViewStyle> };

export const SvgUri = ({ svgXmlData, style, ...rest }: Props) => {
  // A property that is there but undefined would wipe out the size that the markup gives itself.
  const given = Object.fromEntries(Object.entries(rest).filter(([, value]) => value !== undefined));
  const Drawing = svgXmlData?.includes('<style') ? StyledDrawing : PlainDrawing;
  return <View style={style}>{svgXmlData ? <Drawing text={svgXmlData} {...given} /> : null}</View>;
};
