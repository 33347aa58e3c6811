import type { ImageSourcePropType } from 'react-native';

/** The product's sign. Its drawing is public/qmlogo.svg. */
export const productSign: ImageSourcePropType = require('../../images/qmlogo.png');
