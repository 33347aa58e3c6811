import omit from 'lodash/omit';
import { bareJid } from '../../core/jid';
import { locked } from '../../net/database';
import { RequestError } from '../../net/request';
import type { State, Thunk } from '../../store/access';
import { loadKind } from './kinds';
import { fetchSitrep } from './requests';
import type { Sitrep } from './slices';
import { fetchSitrepTemplate } from './template';
import { unsentReport, untouchedFiles } from './unsent';

/** What a request gives that is no fault of the app: why it failed. */
type Outcome = Promise<RequestError | undefined>;

/** Without an answer the store stays as it is; whoever waits says so, and asks again with the next connection. */
const silently = async (work: () => Promise<void>): Outcome => {
  try {
    await work();
    return undefined;
  } catch (error) {
    if (error instanceof RequestError) return error;
    throw error;
  }
};

const loadTemplate =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!getState().sitrepTypes[jid]) await dispatch(loadKind(jid));
    const type = getState().sitrepTypes[jid];
    if (type) dispatch({ type: 'SET_SITREP_TEMPLATE', sitrepType: jid, template: await fetchSitrepTemplate(type) });
  };

/** Loads the form of a kind of report. */
export const getSitrepTemplate =
  (jid: string): Thunk<Outcome> =>
  (dispatch) =>
    silently(() => dispatch(loadTemplate(jid)));

/** What has been written here and is not on the server yet lies over the server's copy: nobody should miss it, or begin again without it. */
const withUnsent = async (report: Sitrep): Promise<Sitrep> => {
  const unsent = await unsentReport(report.jid);
  if (!unsent) return report;
  const { data, sitrep_status, refused, latitude, longitude, version, files_added = [] } = unsent;
  const files = [...untouchedFiles(report.files, unsent), ...files_added];
  return { ...report, data, sitrep_status, refused, latitude, longitude, version, files };
};

/** Its places may have changed since the question: the store hears of that by itself. Only of a report that is new there the answer tells them. */
export const withoutPlaces = (report: Sitrep, { objects }: State) =>
  objects.get(report.jid)?.nodes ? omit(report, 'nodes', 'shared_with', 'shared_by_info') : report;

let loads = 0;
/** Report → the load from which the store has it. */
const taken = new Map<string, number>();

/** Loads a report, and its form. */
export const getSitrep =
  (jid: string): Thunk<Outcome> =>
  (dispatch, getState) =>
    silently(async () => {
      const load = ++loads;
      const wasThere = !!getState().objects.get(jid);
      const stored = await fetchSitrep(jid);
      let known: Sitrep | undefined;
      let sitrep: Sitrep;
      do {
        known = getState().sitreps[jid];
        // After what is being written just now.
        sitrep = await locked(() => withUnsent(stored));
      } while (getState().sitreps[jid] !== known);
      // It has been deleted meanwhile, or its share has ended.
      if (wasThere && !getState().objects.get(jid)) return;
      // A later question may have been answered sooner, and knows more.
      if (load > (taken.get(jid) ?? 0)) {
        taken.set(jid, load);
        const author = bareJid(stored.modified_by ?? getState().objects.get(jid)?.modified_by ?? '');
        const isNews = Number(stored.version ?? 0) > Number(known?.version ?? 0) && !!author && author !== getState().me;
        // What others have changed since the last submission can be submitted as well.
        const text = withoutPlaces(sitrep, getState());
        dispatch({ type: 'SET_SITREP', sitrep: isNews ? { ...text, pendingSubmit: false } : text });
      }
      if (sitrep.sitreptype) await dispatch(loadTemplate(sitrep.sitreptype));
    });

export const updateSitrep =
  (sitrep: Sitrep): Thunk =>
  (dispatch) =>
    void dispatch({ type: 'SET_SITREP', sitrep });

export const submitSitrep =
  (sitrep: Sitrep): Thunk =>
  (dispatch) =>
    void dispatch({ type: 'SUBMIT_SITREP', sitrep });
