import { Lato_400Regular } from '@expo-google-fonts/lato/400Regular';
import { Lato_400Regular_Italic } from '@expo-google-fonts/lato/400Regular_Italic';
import { Lato_700Bold } from '@expo-google-fonts/lato/700Bold';
import { systemFaces, useFonts } from '../platform/fonts';
import { font } from './styles';

const files = {
  ...systemFaces,
  [font.REGULAR]: Lato_400Regular,
  [font.BOLD]: Lato_700Bold,
  [font.ITALIC]: Lato_400Regular_Italic,
};

/** False until the app's fonts are there. */
export const useAppFonts = () => useFonts(files);
