import type { ReactNode, Ref } from 'react';

export interface SnapScrollHandle {
  /** Brings a card into the middle. */
  show(index: number): void;
}

export interface SnapScrollProps {
  ref?: Ref<SnapScrollHandle>;
  /** Every card is this wide. */
  interval: number;
  /** What is free at both sides of the card in the middle. */
  inset: number;
  /** How far it has been scrolled from the first card. */
  onScroll: (offset: number) => void;
  /** The movement is over. */
  onRest: () => void;
  /** The cards. */
  children: ReactNode[];
}
