import { bareJid } from '../../core/jid';
import { createBurstLoader } from '../../net/burst';
import { dispatch, state, type Thunk } from '../../store/access';
import type { ResourceUpdate } from '../positions/slices';
import { requestItems, type ItemQuery, type ItemQueryReply } from './itemQuery';
import { updateDepts, updateGroups, updateIncidents } from './records';
import type { IncomingSets } from './types';

const BURST = 500;

/** Many sets are named one by one. Those that the store lacks are asked for together. */
const asked = (kind: 'users' | 'depts', termsFor: (namedBy: string) => ItemQuery[string]) => {
  const named = new Map<string, string>();
  const fetch =
    (jids: string[]): Thunk<Promise<void>> =>
    async (dispatch) => {
      const reply = await requestItems(Object.fromEntries(jids.map((jid) => [jid, termsFor(named.get(jid) ?? jid)])));
      jids.forEach((jid) => named.delete(jid));
      dispatch(updateSetsFromRequest(reply));
    };
  const load = createBurstLoader(
    (jids) => dispatch(fetch(jids)),
    (jid) => !(jid in state()[kind]),
    BURST,
  );
  return (given: Iterable<[jid: string, namedBy: string]>) => {
    const missing = [...given].filter(([jid]) => !(jid in state()[kind]));
    for (const [jid, namedBy] of missing) named.set(jid, namedBy);
    load(missing.map(([jid]) => jid));
  };
};

const askForUsers = asked('users', () => ({}));
const askForDepartments = asked('depts', (user) => ({ [`reason(user=${user})`]: 1 }));

/** Fetches the records of those users that the store lacks. */
export const syncUsers =
  (jids: Iterable<string>): Thunk =>
  () =>
    askForUsers([...jids].map((jid) => [jid, jid]));

/** The same for the owners of devices. */
export const syncResourceUsers = (updates: ResourceUpdate[]) => syncUsers(updates.map(({ id }) => bareJid(id)));

/** Department → a user through whom it is known: the server tells it only to those who have a reason to know. */
export const syncDepartments =
  (departments: Record<string, string>): Thunk =>
  () =>
    askForDepartments(Object.entries(departments));

export const updateUsers =
  (users: IncomingSets): Thunk =>
  (dispatch, getState) => {
    const { depts } = getState();
    const unknown: Record<string, string> = {};
    for (const jid of Object.keys(users)) {
      const { defaultDept } = users[jid];
      if (defaultDept && !(defaultDept in depts)) unknown[defaultDept] = jid;
    }
    if (Object.keys(unknown).length > 0) dispatch(syncDepartments(unknown));
    dispatch({ type: 'UPDATE_USERS', users });
  };

/** Stores the records that came with an answer. */
const updateSetsFromRequest =
  ({ depts = {}, users = {}, groups = {}, incidents = {} }: ItemQueryReply): Thunk =>
  (dispatch) => {
    dispatch(updateDepts(depts));
    dispatch(updateUsers(users));
    dispatch(updateGroups(groups));
    dispatch(updateIncidents(incidents));
  };
