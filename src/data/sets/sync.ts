import debounce from 'lodash/debounce';
import { bareJid } from '../../core/jid';
import { sameLogin } from '../../core/loginNumber';
import { dispatch, state, type Thunk } from '../../store/access';
import type { ResourceUpdate } from '../positions/slices';
import { requestItems, type ItemQuery, type ItemQueryReply } from './itemQuery';
import { updateDepts, updateGroups, updateIncidents } from './records';
import type { IncomingSets } from './types';

const BURST = 500;

/** Many sets are named one by one. What the store lacks is asked for at once, and what else a burst names when it is over. */
const asked = (kind: 'users' | 'depts', termsFor: (namedBy: string) => ItemQuery[string]) => {
  let wanted = new Map<string, string>();
  let current = sameLogin();

  const ask: Thunk<Promise<void>> = async (dispatch, getState) => {
    const missing = [...wanted].filter(([jid]) => !(jid in getState()[kind]));
    wanted = new Map();
    if (missing.length === 0) return;
    // After a failure they are asked for again when somebody names them again.
    const reply = await requestItems(Object.fromEntries(missing.map(([jid, by]) => [jid, termsFor(by)]))).catch(() => undefined);
    if (reply?.query) dispatch(updateSetsFromRequest(reply));
  };
  const run = debounce(() => void (current() && dispatch(ask)), BURST, { leading: true });

  return (given: Iterable<[jid: string, namedBy: string]>) => {
    if (!current()) wanted = new Map();
    current = sameLogin();
    for (const [jid, namedBy] of given) if (!(jid in state()[kind])) wanted.set(jid, namedBy);
    if (wanted.size > 0) run();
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
