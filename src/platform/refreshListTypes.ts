import type { ReactNode, Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** The first row in view, and how far it has been scrolled out at the top. */
export type ListPlace = { row: number; hidden: number };

/** How far the list has been scrolled, and how much there is to see. */
export type ListMove = { offset: number; height: number; contentHeight: number };

export type RefreshListHandle = {
  /** From here on the list follows its end. */
  scrollToEnd: (animated: boolean) => void;
  scrollToPlace: (place: ListPlace) => void;
  place: () => ListPlace | undefined;
  /** The first and the last row in view. */
  rowsInView: () => [number, number];
};

export type RefreshListProps = {
  ref?: Ref<RefreshListHandle>;
  /** The list was pulled down at its top. */
  onRefresh: () => void;
  refreshing: boolean;
  /** Where the sign of that is drawn. */
  refreshOffset?: number;
  /** It was scrolled, or has another size. */
  onMove: (move: ListMove) => void;
  /** It follows its end while it is as near to it as this; without it never. */
  followWithin?: number;
  /** Where it opens; at its end when absent. */
  start?: ListPlace;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  /** The rows. */
  children: ReactNode;
};

type Rows = ArrayLike<{ getBoundingClientRect: () => { top: number; bottom: number } }>;

/** The first row that reaches below this height. Rows come in order, so few of them have to be measured. */
export const rowBelow = (rows: Rows, top: number) => {
  let [first, last] = [0, rows.length];
  while (first < last) {
    const middle = (first + last) >> 1;
    if (rows[middle].getBoundingClientRect().bottom > top) last = middle;
    else first = middle + 1;
  }
  return first < rows.length ? first : undefined;
};

/** Of a row that reaches less far into the list nothing can be read. */
const READABLE = 40;

export const rowsWithin = (rows: Rows, top: number, height: number): [number, number] => {
  const edge = Math.min(READABLE, height / 2);
  return [rowBelow(rows, top + edge) ?? 0, rowBelow(rows, top + height - edge) ?? rows.length - 1];
};
