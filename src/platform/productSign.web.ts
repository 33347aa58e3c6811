import type { ImageSourcePropType } from 'react-native';

/** The page has shown this very file while it was loading. */
export const productSign: ImageSourcePropType = { uri: '/qmlogo.svg' };
