import { move, path } from './svg';

// Lines to be stroked, 14 high and about 9 wide
const LETTERS = {
  A: 'M0 14L4.8 0l4.8 14M1.7 9.3h6.2',
  D: 'M0 0v14h3.5c3.7 0 6-2.7 6-7s-2.3-7-6-7z',
  F: 'M0 14V0h7.5M0 6.8h6.3',
  G: 'M9.8 2.8C8.8 1.1 7.3 0 5.4 0 2.2 0 0 3 0 7s2.2 7 5.4 7c2.9 0 4.8-2 4.8-5.6V7.6H6',
  M: 'M0 14V0l5.3 8 5.3-8v14',
  P: 'M0 14V0h4.5a4.1 4.1 0 0 1 0 8.2H0',
  S: 'M8.6 2.5C7.8.9 6.4 0 4.5 0 2.1 0 .4 1.4.4 3.5c0 4.7 8.5 2.4 8.5 7 0 2.1-1.8 3.5-4.3 3.5-2.2 0-3.8-1-4.6-2.8',
  T: 'M0 0h9.6M4.8 0v14',
  W: 'M0 0l3.2 14L6.5 2l3.3 12L13 0',
  X: 'M0 0l9 14M9 0L0 14',
  Z: 'M0 0h8.8L0 14h8.8',
  1: 'M2 3L5.6 0v14',
  9: 'M9 4.5a4.5 4.5 0 1 0-9 0 4.5 4.5 0 0 0 9 0c0 4.7-1.4 7.6-4.8 9.5',
};

/** Letters and figures in a row, drawn as lines, so that they look the same whatever fonts there are. */
export const letters = (text: string, x: number, y: number, height: number) => {
  const lines = Array.from(text, (letter, n) => move(`translate(${13.5 * n} 0)`, path(LETTERS[letter as keyof typeof LETTERS])));
  return move(`translate(${x} ${y}) scale(${height / 14})`, ...lines);
};
