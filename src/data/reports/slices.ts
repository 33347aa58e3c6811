import { slice } from '../../store/slice';

/** A kind of situation report, and a report, as the server gives them. */
export type SitrepType = { jid: string; statuses?: Record<string, { color?: string; label?: string }>; [field: string]: any };
export type Sitrep = { jid: string; pendingSubmit?: boolean; [field: string]: any };

type SitrepAction =
  | { type: 'SET_SITREP_TYPES'; sitrepTypes: SitrepType[] | Record<string, SitrepType> }
  | { type: 'SET_SITREP'; sitrep: Sitrep }
  | { type: 'SUBMIT_SITREP'; sitrep: Sitrep }
  | { type: 'SET_SITREP_TEMPLATE'; sitrepType: string; template: unknown };

export const sitrepTypes = slice<Record<string, SitrepType>, SitrepAction>(
  {},
  {
    SET_SITREP_TYPES: (types, action) => ({
      ...types,
      ...Object.fromEntries(Object.values(action.sitrepTypes).map((type) => [type.jid, type])),
    }),
    CLEAR_STATE: () => ({}),
  },
);

export const sitreps = slice<Record<string, Partial<Sitrep>>, SitrepAction>(
  {},
  {
    SET_SITREP: (reports, { sitrep }) => ({ ...reports, [sitrep.jid]: { ...reports[sitrep.jid], ...sitrep } }),
    SUBMIT_SITREP: (reports, { sitrep }) => ({ ...reports, [sitrep.jid]: { ...reports[sitrep.jid], pendingSubmit: true } }),
    CLEAR_STATE: () => ({}),
  },
);

/** The form of each kind of report. */
export const sitrepTemplates = slice<Record<string, any>, SitrepAction>(
  {},
  {
    SET_SITREP_TEMPLATE: (templates, { sitrepType, template }) => ({ ...templates, [sitrepType]: template }),
    CLEAR_STATE: () => ({}),
  },
);

export const setSitrepTypes = (types: SitrepType[] | Record<string, SitrepType>): SitrepAction => ({
  type: 'SET_SITREP_TYPES',
  sitrepTypes: types,
});
