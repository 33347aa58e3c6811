import FontAwesome from '@expo/vector-icons/FontAwesome';
import type { ComponentType } from 'react';
import type { StyleProp, TextProps, TextStyle } from 'react-native';
import { onDemand } from './onDemand';

type Libraries = {
  FontAwesome: typeof FontAwesome;
  Foundation: typeof import('@expo/vector-icons/Foundation').default;
  Ionicons: typeof import('@expo/vector-icons/Ionicons').default;
  MaterialCommunityIcons: typeof import('@expo/vector-icons/MaterialCommunityIcons').default;
};
type Names<Library extends keyof Libraries> = keyof Libraries[Library]['glyphMap'];
export type FontAwesomeName = Names<'FontAwesome'>;

type Drawing = { size?: number; color?: string; style?: StyleProp<TextStyle> };
export type FontIconProps = Drawing &
  ({ library?: 'FontAwesome'; name: FontAwesomeName } | { [L in keyof Libraries]: { library: L; name: Names<L> } }[keyof Libraries]);

type IconSet = ComponentType<Drawing & TextProps & { name: string }>;

const libraries: Record<keyof Libraries, IconSet> = {
  FontAwesome: FontAwesome as IconSet,
  Foundation: onDemand(async () => (await import('@expo/vector-icons/Foundation')).default as IconSet),
  Ionicons: onDemand(async () => (await import('@expo/vector-icons/Ionicons')).default as IconSet),
  MaterialCommunityIcons: onDemand(async () => (await import('@expo/vector-icons/MaterialCommunityIcons')).default as IconSet),
};

/** A glyph of one of the icon fonts. What it means stands in the label of the control around it. */
export const FontIcon = ({ library = 'FontAwesome', ...glyph }: FontIconProps) => {
  const Icon = libraries[library];
  return <Icon {...glyph} aria-hidden importantForAccessibility="no" selectable={false} />;
};
