import { View, type StyleProp, type ViewStyle } from 'react-native';
import { Path, Svg } from 'react-native-svg';
// Outlines of Font Awesome 4 (Dave Gandy, SIL OFL 1.1), Foundation Icons (ZURB, MIT), Ionicons (MIT) and Material Design Icons (Apache 2.0).
import fontGlyphs from '../icons/fontGlyphs.json';

type Libraries = typeof fontGlyphs;
type Names<Library extends keyof Libraries> = keyof Libraries[Library]['glyphs'];
type Glyph = { [Library in keyof Libraries]: { library: Library; name: Names<Library> } }[keyof Libraries];

/** The app has only the glyphs that it names. After naming a new one, or a new library, run `npx tsx scripts/fontGlyphs.ts`. */
export type FontAwesomeName = Names<'FontAwesome'>;
export type FontIconProps = { size?: number; color?: string; style?: StyleProp<ViewStyle> } & (
  { library?: 'FontAwesome'; name: FontAwesomeName } | Glyph
);

/** A glyph of one of the icon fonts, as large as a letter of that size. What it means stands in the label of the control around it. */
export const FontIcon = ({ library = 'FontAwesome', name, size = 12, color = '#000', style }: FontIconProps) => {
  const { em, height, glyphs } = fontGlyphs[library];
  const { width, outline } = (glyphs as Record<string, { width: number; outline: string }>)[name];
  return (
    <View aria-hidden importantForAccessibility="no" style={style}>
      <Svg width={(size * width) / em} height={(size * height) / em} viewBox={`0 0 ${width} ${height}`}>
        <Path d={outline} fill={color} />
      </Svg>
    </View>
  );
};
