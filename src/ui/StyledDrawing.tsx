import { inlineStyles } from 'react-native-svg/css';
import { createDrawing } from './svgDrawing';

/** For markup with a style sheet of its own. Reading that takes more code than all the rest of a drawing. */
export const StyledDrawing = createDrawing(inlineStyles);
