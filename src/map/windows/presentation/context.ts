import { createContext, useContext } from 'react';
import type { PresentationConfig, PresentationSection } from '../../../data/drawings/mapPresentation';

/** What the map draws in ways of their own. */
export type Category = keyof PresentationConfig;

export type PresentationActions = {
  onUpdate: (category: Category, changes: Partial<PresentationSection>) => void;
  onSetDefaults: () => void;
  onRestoreDefaults: () => void;
  onRestoreSystemDefaults: () => void;
};

type Shared = {
  actions?: PresentationActions;
  /** As it is being changed. */
  state?: PresentationConfig;
  /** The map's scale: metres per pixel. */
  mpp?: number;
  /** The screen that is open. */
  tab?: Category;
};

export const PresentationContext = createContext<Shared>({});

export const usePresentation = () => useContext(PresentationContext);
