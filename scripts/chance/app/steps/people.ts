/*
 * Random steps for what users do about themselves, kept in four lists: profile, position, settings
 * and calls for help. Each step reads the store at the moment it runs, changes it by a dispatch or
 * a request, and returns a sentence, or undefined when the state gives it nothing to do. The steps
 * about calls depend on each other through emergencyAlert and the chat: one can only respond to,
 * dismiss or withdraw what an earlier call has left there.
 */
import { DO_NOT_INCLUDE_LOCATION, HAS_LOCATION_MAPPED, HAS_LOCATION_NOT_MAPPED } from '../../../../src/camera/geotag';
import { sendMessage } from '../../../../src/chat/sending';
import { AppServices } from '../../../../src/data/services';
import { MapPresentationActions } from '../../../../src/data/drawings/mapPresentation';
import { updateWhiteboardView } from '../../../../src/data/drawings/actions';
import { callForHelp } from '../../../../src/data/alerts/callForHelp';
import { EmergencyAlertActions } from '../../../../src/data/alerts/emergencyAlert';
import { respond as respondTo } from '../../../../src/data/alerts/respond';
import { setScreenAwake } from '../../../../src/data/account/screenAwake';
import { clearLocation, deadReckonMe } from '../../../../src/data/positions/byHand';
import { TRACKING_AUTO, TRACKING_INCOGNITO, TRACKING_MANUAL } from '../../../../src/data/positions/slices';
import { setTrackingMode } from '../../../../src/data/positions/tracking';
import { toggleActiveGroup } from '../../../../src/data/sets/actions';
import { myGroups } from '../../../../src/data/sets/selectors';
import { updateGroupFilters } from '../../../../src/data/sets/workspace';
import { updateGeotagSettings } from '../../../../src/data/files/slices';
import { changeMe } from '../../../../src/settings/changeMe';
import { change } from '../../../../src/settings/changeNotifications';
import { createPasswordChange } from '../../../../src/settings/passwordChange';
import { dispatch, state } from '../../../../src/store/access';
import { auth, PASSWORDS } from '../account';
import { insistently, type Step } from '../hand';

const mine = () => state().users[state().me];

const note: Step = ({ word, release }) => {
  // The old note is released first, because the new one is drawn under the same key.
  release(mine()?.notes ?? '');
  const notes = word(true, `notes of ${state().me}`);
  void dispatch(changeMe({ notes }));
  return `notes "${notes}" about themselves`;
};
const setStatus: Step = ({ pick }) => {
  const options = state().depts[state().defaultDept]?.statusOptions ?? [];
  const option = pick(options);
  // A department without options leaves nothing to pick, and then the status is set to null and
  // the sentence names an empty one.
  void dispatch(changeMe({ status: option ? { value: option.value, color: option.color } : null }));
  return `is now "${option?.value ?? ''}"`;
};
const renewPassword: Step = ({ random }) => {
  // Takes the two passwords in either order without knowing which one is in force. The spread
  // makes a copy, since reverse would turn the shared pair around in place for everybody who uses
  // it.
  const [next, current] = random() < 0.5 ? PASSWORDS : [...PASSWORDS].reverse();
  const changePassword = createPasswordChange((password) => auth.get().updatePassword(password));
  // Whoever is told that it is not the current one knows the other by now.
  void insistently(async () => !!(await changePassword({ jid: state().me, current, next })));
  return `changes the password to "${next}"`;
};
// A new password makes a new connection, which would hide what an old one has missed.
export const profiles: Step[] = [note, note, setStatus, setStatus, renewPassword];

const place: Step = ({ random }) => {
  // A draw of 0.25 for both gives 4.905 and 52.375. The longitude comes first in the pair that is
  // dispatched, while the sentence names the latitude first.
  const [lon, lat] = [4.9 + random() / 50, 52.37 + random() / 50];
  dispatch(deadReckonMe([lon, lat]));
  return `stands at ${lat.toFixed(4)}, ${lon.toFixed(4)}`;
};
const vanish: Step = () => {
  dispatch(clearLocation());
  return 'stands nowhere';
};
const track: Step = ({ pick }) => {
  const mode = pick([TRACKING_AUTO, TRACKING_INCOGNITO, TRACKING_MANUAL] as const)!;
  void setTrackingMode(mode);
  return `chooses ${mode}`;
};
export const positions: Step[] = [place, place, vanish, track];

const toggleSound: Step = () => {
  change({ sound: !state().notificationConfig.sound });
  // Reads the store again after the change, so it tells the new setting and not the one before.
  return `has the sound ${state().notificationConfig.sound ? 'on' : 'off'}`;
};
const keepAwake: Step = ({ random }) => {
  // Two separate draws, so all four combinations can come up, also both off.
  const options = { always: random() < 0.5, onCharge: random() < 0.5 };
  dispatch(setScreenAwake(options));
  return `keeps the screen on: ${JSON.stringify(options)}`;
};
const filter: Step = ({ pick, random }) => {
  const sets = Object.keys(myGroups(state()));
  const workspace = pick(sets);
  if (!workspace) return undefined;
  // The workspace itself is always among the shown groups and stands first. Each other group joins
  // with a chance of 0.3.
  const shown = [workspace, ...sets.filter((jid) => jid !== workspace && random() < 0.3)];
  dispatch(updateGroupFilters(workspace, shown));
  return `sees ${shown.join(' ')} in ${workspace}`;
};
const geotag: Step = ({ pick }) => {
  const choice = pick([HAS_LOCATION_MAPPED, HAS_LOCATION_NOT_MAPPED, DO_NOT_INCLUDE_LOCATION])!;
  dispatch(updateGeotagSettings(choice));
  return `has photos with "${choice}"`;
};
const enlarge: Step = ({ pick, random }) => {
  // Whole numbers from 20 to 49: a draw of 0.5 gives 35.
  const size = 20 + Math.floor(random() * 30);
  // Somebody without groups changes the size for 'base' instead of for a group.
  dispatch(MapPresentationActions.update(pick(Object.keys(myGroups(state()))) ?? 'base', 'user', 'iconSize', size));
  return `has people on the map ${size} pixels high`;
};
const overlay: Step = ({ pick }) => {
  // Two independent draws, so both can fall on the same group.
  const [workspace, other] = [pick(Object.keys(myGroups(state()))), pick(Object.keys(myGroups(state())))];
  if (!workspace || !other) return undefined;
  // The overlays are given as one whole object, with a single group under files and nothing under
  // the other two kinds.
  dispatch(updateWhiteboardView(workspace, { otherGroupOverlays: { files: { [other]: other }, locations: {}, annotations: {} } }));
  return `sees the files of ${other} on the map of ${workspace}`;
};
export const settings: Step[] = [toggleSound, keepAwake, filter, geotag, enlarge, overlay];

const work: Step = ({ pick }) => {
  // The own user stands in for the own workspace. The filter drops it while the store does not
  // have it yet.
  const set = pick([...Object.values(myGroups(state())), mine()].filter(Boolean));
  if (!set) return undefined;
  dispatch(toggleActiveGroup(set.jid));
  return `works in ${set.name ?? 'the own workspace'}`;
};
const call: Step = () => {
  dispatch(callForHelp());
  return 'calls for help';
};
const respond: Step = () => {
  // The alert is the key of its event, so without one there is no target to respond to.
  const { alert, events } = state().emergencyAlert;
  if (!alert) return undefined;
  const { target } = events[alert];
  respondTo(alert, target);
  return `responds to the call for help of ${target}`;
};
/** Opens the map where somebody has called, and puts the banner there away. */
const dismiss: Step = ({ pick }) => {
  const { alert, events } = state().emergencyAlert;
  const set = pick(Object.keys(events).filter((jid) => jid === state().me || jid in myGroups(state())));
  // Only acts when no alert is up, while respond needs one. In any given state at most one of the
  // two can do something.
  if (alert || !set) return undefined;
  dispatch(toggleActiveGroup(set));
  dispatch(EmergencyAlertActions.alertClear(set));
  dispatch(updateWhiteboardView(set, { trackedResource: '' }));
  // The events were taken from the state before the call was cleared, so the target can still be
  // named.
  return `is done with the call for help of ${events[set].target}`;
};
/** The caller is well again, and takes the call away from everybody. */
const withdraw: Step = ({ pick, word }) => {
  const said = Object.values(state().chat).flatMap((conversation) => Object.values(conversation));
  // A message counts as hidden once some other message has it as its target, in whatever
  // conversation that one stands.
  const isHidden = ({ id }: { id: string }) => said.some(({ targetMessageId }) => targetMessageId === id);
  // A pending message is left alone, and one that has been taken back is not taken back twice.
  const mine = said.filter((one) => one.type === 'emergency' && one.from.startsWith(`${state().me}/`) && !one.pending && !isHidden(one));
  const message = pick(mine);
  if (!message) return undefined;
  const text = word(true);
  sendMessage({ jid: message.to, broadcast: false }, text, { type: 'hide', targetMessageId: message.id });
  return `takes the call for help back, saying "${text}"`;
};
const checkIn: Step = () => {
  const { vigilance } = state();
  // A sign of life makes sense only while one is asked for or has been missed. In other states the
  // step does nothing.
  if (vigilance !== 'pending' && vigilance !== 'no-response') return undefined;
  void AppServices.LoneWorker.checkIn();
  return 'gives a sign of life';
};
/**
 * The draw that finds nothing to do is frequent here, as each step but work and call needs a
 * certain state first.
 */
export const calls: Step[] = [work, call, respond, dismiss, withdraw, checkIn, checkIn];
