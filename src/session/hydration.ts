import { flushSaves } from '../core/delayedSaves';
import { sameLogin } from '../core/loginNumber';
import { mapValues } from '../core/utils';
import { NotificationConfigActions } from '../data/alerts/notificationConfig';
import { Camera } from '../data/camera/settings';
import { restoreWhiteboardView } from '../data/drawings/slices';
import { updateGeotagSettings } from '../data/files/actions';
import { setFileNameCount } from '../data/files/slices';
import { myGroups } from '../data/sets/selectors';
import { setGroupFilters } from '../data/sets/workspace';
import { LocalDatabase } from '../net/database';
import { CrashReporter } from '../platform/crash';
import type { State, Thunk } from '../store/access';

const settings = LocalDatabase.getTable('settings');
const filterTable = LocalDatabase.getTable('filters');

/** A set without a saved filter is shown with its groups, and a group is added to an incident that has none either. */
const completeFilters = (saved: Record<string, string[]>, state: State) => {
  const filters = { ...saved };
  const mine = Object.values(myGroups(state));
  const groupsOf = (incident: string) => mine.filter((set) => set.incident === incident).map(({ jid }) => jid);
  for (const { jid, incident } of mine) {
    if (saved[jid]) continue;
    const shown = [jid, ...groupsOf(jid)];
    filters[jid] ??= shown;
    if (incident) filters[incident] = filters[incident] ? [jid, ...filters[incident]] : [incident, ...shown];
  }
  filters[state.me] ??= [state.me];
  return filters;
};

const restoreFilters =
  (saved: Record<string, string[]>): Thunk =>
  (dispatch, getState) => {
    const filters = completeFilters(saved, getState());
    const rows = Object.entries(filters).map(([id, list]) => ({ id, value: JSON.stringify(list) }));
    filterTable.insert(rows).catch(CrashReporter.report);
    dispatch(setGroupFilters(filters));
  };

/** Brings back what this account has set on this device. */
export const hydrateStore = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const current = sameLogin();
  // After a lost connection, a change of the last moment would be undone.
  flushSaves();
  const before = getState();
  const [views, notifications, geotag, camera, fileNameCount, filters] = await Promise.all([
    settings.get('whiteboardViews'),
    settings.get('notifications'),
    LocalDatabase.getGeotagSettings(),
    LocalDatabase.getCameraSettings(),
    settings.get('fileNameCount'),
    filterTable.getDict<string[]>(),
  ]);
  if (!current()) return;
  // A map that somebody has moved or set up meanwhile is newer than what was kept of it.
  const shown = mapValues(getState().whiteboardViews, (view, jid) => ({ ...views?.[jid], ...view }));
  dispatch(restoreWhiteboardView({ ...views, ...shown }));
  // So is everything else that has been changed while this was being read.
  const { groupFilters, notificationConfig } = getState();
  const isUnchanged = (slice: keyof State) => getState()[slice] === before[slice];
  if (isUnchanged('notificationConfig')) dispatch(NotificationConfigActions.update(notifications ?? notificationConfig));
  if (camera && isUnchanged('camera')) dispatch(Camera.hydrate(camera));
  if (isUnchanged('fileNameCount')) dispatch(setFileNameCount(fileNameCount ?? 1));
  dispatch(restoreFilters(isUnchanged('groupFilters') ? filters : { ...filters, ...groupFilters }));
  if (isUnchanged('geotagSettings')) await dispatch(updateGeotagSettings(geotag ?? 'hasLocationMapped'));
};
