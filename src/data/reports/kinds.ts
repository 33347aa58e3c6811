import { sameLogin } from '../../core/loginNumber';
import { mapValues } from '../../core/utils';
import { untilAnswered } from '../../net/question';
import { reportFault } from '../../net/request';
import type { Thunk } from '../../store/access';
import { updateRights } from '../files/objects';
import { fetchSitRepType } from './requests';
import { setSitrepTypes } from './slices';

/** Stores a kind of report. Until then it passed for a form, for which other rights hold. */
export const loadKind =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const kinds = await fetchSitRepType(jid);
    dispatch(setSitrepTypes(mapValues(kinds, (kind) => ({ ...kind, isForeign: true }))));
    const reports = getState()
      .objects.values()
      .filter(({ sitreptype }) => sitreptype === jid);
    dispatch(updateRights(reports.map((report) => report.jid)));
  };

/** Also those that the server has refused: each list of files would ask for them again. */
let asked = new Set<string>();
let current = sameLogin();

/** The log-in brings only the kinds of one's own department, but reports of others have a colour and rights as well. */
export const fetchKinds =
  (jids: string[]): Thunk =>
  (dispatch) => {
    if (!current()) [asked, current] = [new Set(), sameLogin()];
    for (const jid of new Set(jids)) {
      if (asked.has(jid)) continue;
      asked.add(jid);
      untilAnswered(() => dispatch(loadKind(jid))).catch(reportFault);
    }
  };
