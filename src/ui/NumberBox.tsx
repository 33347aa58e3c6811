import type { StyleProp, ViewStyle } from 'react-native';
import { Base } from './Inputs';

const LONGEST = 3;

/** The number that stands in a text, kept between 0 and a bound; what is no number counts as 0. */
const clampNumber = (text: string, bound = 255) => Math.min(Math.max(Number(text) || 0, 0), bound);

type Properties = {
  label?: string;
  value: number;
  bound?: number;
  placeholder?: string;
  onChange: (value: number) => void;
  style?: StyleProp<ViewStyle>;
};

/** Always shows the number that it stands for, whatever has been typed. */
export const NumberBox = ({ value, bound, onChange, ...box }: Properties) => (
  <Base
    {...box}
    keyboardType="numeric"
    maxLength={LONGEST}
    selectTextOnFocus
    value={String(Math.floor(value))}
    onChange={(text) => onChange(clampNumber(text, bound))}
  />
);
