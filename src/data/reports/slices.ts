import { slice } from '../../store/slice';
import type { NodeId, ObjectNode } from '../files/types';

/** A kind of situation report as a department defines it. */
export type SitrepType = {
  jid: string;
  name?: string;
  /** All but "form-sitrep" can be submitted. */
  form_type?: string;
  enabled?: boolean;
  /** Known only because a report of this kind is here: nobody is offered it for a new one. */
  isForeign?: boolean;
  statuses?: Record<string, { color?: string; label?: string }>;
  options?: { autosave?: unknown };
  /** The text of the form, and what belongs to it. */
  uri?: string;
  aux_files?: { uri: string; mime_type: string }[];
};

/** A file of a report. One that is `unpublished` lies on the device; its `copy` outlives the original. */
export type ReportFile = {
  uid?: string;
  uri?: string | null;
  name?: string;
  mime_type?: string;
  type?: string;
  jid?: string;
  unpublished?: boolean;
  copy?: string;
};

export type Sitrep = {
  jid: string;
  /** The same; only what is written here has it. */
  id?: string;
  name?: string;
  type?: string;
  sitreptype?: string | null;
  sitrep_status?: string | null;
  status_color?: string | null;
  version?: number;
  /** What has been filled in. */
  data?: Record<string, any> | null;
  latitude?: number | null;
  longitude?: number | null;
  meta?: { mappable: boolean; latitude?: number | null; longitude?: number | null };
  files?: ReportFile[];
  /** Since it was last saved. */
  files_added?: ReportFile[];
  files_removed?: ReportFile[];
  creator?: string | null;
  modified_by?: string | null;

  // Of one that the server does not know yet
  pending?: boolean;
  nodes?: ObjectNode[];
  nodeId?: NodeId;
  parentNodeId?: NodeId;

  // Written by this client
  pendingSubmit?: boolean;
  /** Why the server did not take what is written here, "" when it did not say. */
  refused?: string;
};

type SitrepAction =
  | { type: 'SET_SITREP_TYPES'; sitrepTypes: SitrepType[] | Record<string, SitrepType> }
  | { type: 'SET_SITREP'; sitrep: Sitrep }
  | { type: 'SUBMIT_SITREP'; sitrep: Sitrep }
  | { type: 'SET_SITREP_TEMPLATE'; sitrepType: string; template: string };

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

export const sitreps = slice<Record<string, Sitrep>, SitrepAction>(
  {},
  {
    SET_SITREP: (reports, { sitrep }) => ({ ...reports, [sitrep.jid]: { ...reports[sitrep.jid], ...sitrep } }),
    SUBMIT_SITREP: (reports, { sitrep }) => ({
      ...reports,
      [sitrep.jid]: { ...reports[sitrep.jid], jid: sitrep.jid, pendingSubmit: true },
    }),
    CLEAR_STATE: () => ({}),
  },
);

/** Kind of report → the page with its form. */
export const sitrepTemplates = slice<Record<string, string>, SitrepAction>(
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
