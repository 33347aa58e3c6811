import { useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Base } from './Inputs';

const LONGEST = 3;

/** The number that stands in a text, kept between 0 and a bound; what is no number counts as 0. */
const clampNumber = (text: string, bound = 255) => Math.min(Math.max(Number(text) || 0, 0), bound);

type Properties = {
  label?: string;
  value: number;
  /** Counts once the box is left. */
  least?: number;
  bound?: number;
  placeholder?: string;
  onChange: (value: number) => void;
  style?: StyleProp<ViewStyle>;
};

/** Always shows the number that it stands for, whatever has been typed. */
export const NumberBox = ({ value, least = 0, bound, onChange, ...box }: Properties) => {
  /** Typed, but too small: somebody who clears the box and types 6 does not mean 16. */
  const [begun, setBegun] = useState<number>();
  const change = (text: string) => {
    const next = clampNumber(text, bound);
    setBegun(next < least ? next : undefined);
    if (next >= least) onChange(next);
  };
  const leave = () => {
    if (begun !== undefined) onChange(least);
    setBegun(undefined);
  };
  return (
    <Base
      {...box}
      keyboardType="numeric"
      maxLength={LONGEST}
      selectTextOnFocus
      value={String(Math.floor(begun ?? value))}
      onChange={change}
      onBlur={leave}
    />
  );
};
