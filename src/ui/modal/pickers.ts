export { CategoryPicker } from './CategoryPicker';
export { ColorPicker } from './ColorPicker';
export { DataFrame } from './DataFrame';
export { OptionFrame } from './OptionFrame';
export { SliderPicker } from './SliderPicker';
