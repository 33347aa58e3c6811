/*
 * Holds the presentation settings of one set while they are edited and shares them, through a
 * context, with the screens below it. A change goes two ways: into local state, so that the
 * screens redraw at once, and through a debounced queue into the store as one action per field.
 * Both restores take the same path as a change made by hand.
 */
import { useState, type ReactNode } from 'react';
import {
  MapPresentationActions,
  PRESENTATION_DEFAULTS,
  type PresentationConfig,
  type PresentationSection,
} from '../../../data/drawings/mapPresentation';
import { dispatch, state as store } from '../../../store/access';
import { PresentationContext, type Category, type PresentationActions } from './context';
import { useDebouncedQueue } from './useDebouncedQueue';

const QUIET_MS = 500;
const CATEGORIES: Category[] = ['annotation', 'external', 'file', 'user'];

/**
 * Fields in map_defaults_json win over the built-in ones one by one. A category that is missing
 * there keeps its built-in values.
 */
const systemDefaults = () => {
  const given: Partial<PresentationConfig> = store().settings.map_defaults_json ?? {};
  return Object.fromEntries(
    CATEGORIES.map((category) => [category, { ...PRESENTATION_DEFAULTS[category], ...given[category] }]),
  ) as PresentationConfig;
};

type Edit = Parameters<typeof MapPresentationActions.update>;

type Properties = { context: string; mpp?: number; tab?: Category; children: ReactNode };

/** Shows each change at once, and hands it on to the map and the server when the hand rests. */
export const Controller = ({ context, mpp, tab, children }: Properties) => {
  // The set with which the panel was opened: what waits belongs to it.
  const [jid] = useState(context);
  // A set without an entry of its own starts from the base entry. The initializer runs once, so
  // later changes in the store do not reach an open panel.
  const [state, setState] = useState(() => store().mapPresentation[jid] ?? store().mapPresentation.base);
  const queue = useDebouncedQueue<Edit>(QUIET_MS, (edits) => edits.forEach((edit) => dispatch(MapPresentationActions.update(...edit))));

  const onUpdate = (category: Category, changes: Partial<PresentationSection>) => {
    // The updater form matters for a restore, which comes here four times in a row: each merge has
    // to build on the one before.
    setState((current) => ({ ...current, [category]: { ...current[category], ...changes } }));
    const fields = Object.entries(changes) as [keyof PresentationSection, unknown][];
    // Both ends of a range enter the queue in one call, so they leave it together.
    queue(...fields.map(([property, value]): Edit => [jid, category, property, value]));
  };
  const restore = (config: PresentationConfig) => CATEGORIES.forEach((category) => onUpdate(category, config[category]));
  const actions: PresentationActions = {
    onUpdate,
    onSetDefaults: () => void dispatch(MapPresentationActions.setDefault(jid)),
    onRestoreDefaults: () => restore(store().mapPresentation.base),
    onRestoreSystemDefaults: () => restore(systemDefaults()),
  };
  return <PresentationContext value={{ actions, state, mpp, tab }}>{children}</PresentationContext>;
};
