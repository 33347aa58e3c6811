import merge from 'lodash/merge';
import pick from 'lodash/pick';
import { delayedSave } from '../../core/delayedSaves';
import { sameLogin } from '../../core/loginNumber';
import { noop } from '../../core/utils';
import { withChanges } from '../../core/withChanges';
import { createFollower, untilAnswered } from '../../net/question';
import { reportFault } from '../../net/request';
import { state, type Thunk } from '../../store/access';
import { STORE_REHYDRATE } from '../../store/rehydrate';
import { ProfileApi } from './profileApi';

/** What follows the user from device to device. */
const SLICES = ['mapPresentation'] as const;
const KEY = 'mobile';

/** Whether the store holds what the server keeps. Before that, a save would put start values in its place. */
let isSynced = () => false;

const send = createFollower(([key]) => ProfileApi.setSettings(key, pick(state(), SLICES)));

export const saveRemotely = delayedSave(() => {
  if (isSynced()) send([KEY]).catch(reportFault);
}, 1000);

const sync: Thunk<Promise<void>> = async (dispatch, getState) => {
  const current = sameLogin();
  const before = getState();
  // A server that refuses keeps nothing.
  const saved = await untilAnswered(() => ProfileApi.getSettings(KEY)).catch(noop);
  const now = getState();
  const restored = SLICES.flatMap((name) => {
    const kept = saved?.[name];
    return kept ? [[name, withChanges(merge({}, before[name], kept), before[name], now[name])]] : [];
  });
  dispatch({ type: STORE_REHYDRATE, payload: { ...now, ...Object.fromEntries(restored) } });
  isSynced = current;
  if (SLICES.some((name) => now[name] !== before[name])) saveRemotely();
};

let syncing: { isCurrent: () => boolean; work: Promise<void> } | undefined;

/** Lays what the server keeps of this user's settings over the slices that it names, once in a log-in, however long the answer takes. */
export const syncStore = (): Thunk<Promise<void>> => (dispatch) => {
  if (!syncing?.isCurrent()) syncing = { isCurrent: sameLogin(), work: dispatch(sync) };
  return syncing.work;
};
