/*
 * Holds in the store how the map draws four kinds of objects, with one full configuration as
 * `base` and one for each context that has been changed. An update writes to the context's own
 * record, which begins as what `base` holds at that moment. From then on, new values in `base`,
 * from the server or from another context, no longer reach that context. Each case builds new
 * objects along the path that it changes, so `START` and the defaults can be shared.
 */
import { slice } from '../../store/slice';

/** Sizes are pixels, thresholds are metres per pixel: beyond them the map draws the objects in another way. */
export type PresentationSection = {
  classic: boolean;
  iconSize: number;
  labelSize: number;
  /** 0 to 255. */
  opacity: number;
  labelDeclutterThreshold: number;
  labelThreshold: number;
  opacityThreshold: number;
  clusterThreshold?: number;
  simplifiedThreshold?: number;
  orientationSize?: number;
  orientationThreshold?: number;
  /** What a member's icon and its halo take their colour from. */
  iconColor?: string;
  haloColor?: string;
};

export type PresentationConfig = Record<'annotation' | 'external' | 'file' | 'user', PresentationSection>;
type Section = keyof PresentationConfig;
/** `base`, and a record of its own for each set (by its JID) that has been changed. */
type MapPresentation = { base: PresentationConfig; [context: string]: PresentationConfig };

const COMMON = { classic: false, iconSize: 26, labelSize: 16, labelDeclutterThreshold: 0 };

/**
 * Opacity is a share of 255: 102 is 40 percent and 127.5 is half.
 */
export const PRESENTATION_DEFAULTS: PresentationConfig = {
  annotation: { ...COMMON, labelThreshold: 54.88, opacity: 102, opacityThreshold: 54.88 },
  external: {
    ...COMMON,
    labelThreshold: 67.5,
    opacity: 127.5,
    opacityThreshold: 26.62,
    clusterThreshold: 786.08,
    simplifiedThreshold: 67.5,
    orientationSize: 16,
    orientationThreshold: 54.88,
  },
  file: { ...COMMON, labelThreshold: 54, opacity: 127.5, opacityThreshold: 43.94, clusterThreshold: 98.26 },
  user: {
    ...COMMON,
    labelThreshold: 67.5,
    opacity: 127.5,
    opacityThreshold: 26.62,
    clusterThreshold: 786.08,
    simplifiedThreshold: 67.5,
    iconColor: 'STATUS',
    haloColor: 'DEPT',
  },
};

type Change = { context: string; section: Section; property: keyof PresentationSection; value: unknown };
type PresentationAction =
  | { type: 'MAP_PRESENTATION/UPDATE'; payload: Change }
  | { type: 'MAP_PRESENTATION/SET_DEFAULT'; payload: { context: string } }
  | { type: 'MAP_PRESENTATION/RESET'; payload: { factory?: boolean } }
  | { type: 'SET_SETTINGS'; settings: { map_defaults_json?: Partial<Record<Section, Partial<PresentationSection>>> } };

/**
 * A reset returns this very object, which also drops the records of the contexts.
 */
const START: MapPresentation = { base: PRESENTATION_DEFAULTS };
const SECTIONS = Object.keys(PRESENTATION_DEFAULTS) as Section[];

export const mapPresentation = slice<MapPresentation, PresentationAction>(START, {
  'MAP_PRESENTATION/UPDATE': (current, { payload: { context, section, property, value } }) => {
    // The whole configuration is taken over, not just the changed property, so a context's record
    // has all four sections from its first update on.
    const config = current[context] ?? current.base;
    return { ...current, [context]: { ...config, [section]: { ...config[section], [property]: value } } };
  },
  'MAP_PRESENTATION/SET_DEFAULT': (current, { payload }) => ({ ...current, base: current[payload.context] ?? current.base }),
  'MAP_PRESENTATION/RESET': () => START,
  // The server's own defaults.
  SET_SETTINGS: (current, { settings: { map_defaults_json: given } }) => {
    // Going by the known sections ignores any other key that the server sends, and a missing or
    // null section counts as not given.
    const changed = SECTIONS.filter((section) => given?.[section]);
    // The same object goes back, so whoever compares by identity sees no change.
    if (!changed.length) return current;
    // The merge goes property by property: `{ file: { iconSize: 30 } }` changes that size and
    // leaves the file opacity at 127.5.
    const sections = changed.map((section) => [section, { ...current.base[section], ...given?.[section] }]);
    return { ...current, base: { ...current.base, ...Object.fromEntries(sections) } };
  },
  CLEAR_STATE: () => START,
});

/**
 * Returns its argument as it is; the call makes the compiler check the record against the union
 * while its narrow type is kept.
 */
const action = <A extends PresentationAction>(record: A) => record;

export const MapPresentationActions = {
  update: (context: string, section: Section, property: keyof PresentationSection, value: unknown) =>
    action({ type: 'MAP_PRESENTATION/UPDATE', payload: { context, section, property, value } }),
  setDefault: (context: string) => action({ type: 'MAP_PRESENTATION/SET_DEFAULT', payload: { context } }),
  reset: (factory?: boolean) => action({ type: 'MAP_PRESENTATION/RESET', payload: { factory } }),
};
