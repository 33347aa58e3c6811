/*
 * Registers the Lato faces together with the system's own under the names used as keys.
 */
import { Lato_400Regular } from '@expo-google-fonts/lato/400Regular';
import { Lato_400Regular_Italic } from '@expo-google-fonts/lato/400Regular_Italic';
import { Lato_700Bold } from '@expo-google-fonts/lato/700Bold';
import { systemFaces, useFonts } from '../platform/fonts';

/**
 * The Lato entries follow the spread, so they win over equal keys.
 */
const files = {
  ...systemFaces,
  'Lato-Regular': Lato_400Regular,
  'Lato-Bold': Lato_700Bold,
  'Lato-Italic': Lato_400Regular_Italic,
};

/** False until the app's fonts are there. */
export const useAppFonts = () => useFonts(files);
