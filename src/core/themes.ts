export type Theme = {
  bg_color: string;
  textColor: { PRIMARY: string; SECONDARY: string; DARK: string; HEADING?: string };
  offWhite: string;
  iconColor: string;
  controlIconColor: string;
  modalColorFocused?: string;
  modalColor: string;
  borderColor: { LIGHT: string; DARK: string };
  default?: { BORDER: string; ICON: string; TEXT: string };
  good?: { BORDER: string; TEXT: string };
  warning: Record<string, string>;
};

const dark = {
  bg_color: '#000',
  textColor: { PRIMARY: 'rgb(253, 245, 245)', SECONDARY: '#bbb', DARK: '#888', HEADING: 'rgb(196,255,0)' },
  offWhite: '#eaeaea',
  iconColor: '#fff',
  controlIconColor: '#45ff00',
  modalColorFocused: '#272727',
  modalColor: '#121212',
  borderColor: { LIGHT: '#888888', DARK: '#666666' },
  default: { BORDER: '#666666', ICON: '#FFFFFF', TEXT: '#FFFFFF' },
  good: { BORDER: '#00FF00', TEXT: '#00FF00' },
  warning: { ICON: '#ED3D1A', TEXT: '#ED3D1A' },
} satisfies Theme;

const light = {
  bg_color: '#fff',
  textColor: { PRIMARY: '#555', SECONDARY: '#222', DARK: '#343' },
  offWhite: '#ddd',
  iconColor: '#505050',
  controlIconColor: '#45ff00',
  modalColor: '#919191',
  borderColor: { LIGHT: '#bbb', DARK: '#454545' },
  warning: { LIGHT: '#ED3D1A', DARK: '#ED3D1A' },
} satisfies Theme;

export const themes = { dark, light };
export type ThemeName = keyof typeof themes;
