import FontAwesome from '@expo/vector-icons/FontAwesome';
import Foundation from '@expo/vector-icons/Foundation';
import Ionicons from '@expo/vector-icons/Ionicons';
import MaterialCommunityIcons from '@expo/vector-icons/MaterialCommunityIcons';
import type { ComponentType } from 'react';
import type { StyleProp, TextProps, TextStyle } from 'react-native';

const libraries = { FontAwesome, Foundation, Ionicons, MaterialCommunityIcons };

type Names<Library extends keyof typeof libraries> = keyof (typeof libraries)[Library]['glyphMap'];
export type FontAwesomeName = Names<'FontAwesome'>;

type Drawing = { size?: number; color?: string; style?: StyleProp<TextStyle> };
export type FontIconProps = Drawing &
  (
    | { library?: 'FontAwesome'; name: FontAwesomeName }
    | { [L in keyof typeof libraries]: { library: L; name: Names<L> } }[keyof typeof libraries]
  );

/** A glyph of one of the icon fonts. What it means stands in the label of the control around it. */
export const FontIcon = ({ library = 'FontAwesome', ...glyph }: FontIconProps) => {
  const Icon = libraries[library] as ComponentType<Drawing & TextProps & { name: string }>;
  return <Icon {...glyph} aria-hidden importantForAccessibility="no" selectable={false} />;
};
