import { noop } from '../../core/utils';
import type { Thunk } from '../../store/access';
import { TeamListApi } from './requests';
import { setTeamList } from './slice';

/** Team list → what settles its newest fetch. */
const newest = new Map<string, (outcome: Promise<void>) => void>();

/** Fetches a list. Of several fetches the newest counts, also for those who wait for an earlier one. */
export const fetchTeamList =
  (jid: string, modified?: string | null): Thunk<Promise<void>> =>
  (dispatch) => {
    let settle: (outcome: Promise<void>) => void = noop;
    const outcome = new Promise<void>((resolve) => (settle = resolve));
    newest.get(jid)?.(outcome);
    newest.set(jid, settle);
    const isNewest = () => newest.get(jid) === settle;

    const store = async () => {
      const { team_list: members } = await TeamListApi.getTeamList(jid);
      const data = Array.isArray(members) ? members.filter((member) => typeof member?.jid === 'string') : undefined;
      if (isNewest()) dispatch(setTeamList(jid, { data, modified }));
    };
    const stored = store();
    void stored.catch(noop).then(() => {
      if (!isNewest()) return;
      newest.delete(jid);
      settle(stored);
    });
    return outcome;
  };

/** The list as the server has it. One that has not changed is not asked for again, where the server says so. */
export const getTeamList =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { teamLists, objects, capabilities } = getState();
    const cached = teamLists[jid];
    const stamp = objects.get(jid)?.modified;
    const isCurrent = !!capabilities.Groups?.TeamListAffiliations && !!stamp && cached?.modified === stamp;
    if (!isCurrent) await dispatch(fetchTeamList(jid, stamp ?? cached?.modified));
  };
