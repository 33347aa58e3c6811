/*
 * Compares two moments and gives the map commands that draw, update or remove people's devices on
 * an open page. A device is shown while it is not offline, has a place and its user belongs to one
 * of the page's sets; the same test on both moments decides between creating, updating and
 * deleting. As with feeds, unchanged records must stay the same objects, or everything is drawn
 * again.
 */
import isEqual from 'lodash/isEqual';
import { PRESENCE_ONLINE, PRESENCE_UNAVAILABLE, QM_ORANGE } from '../../core/colors';
import { getAlias } from '../../core/alias';
import { bareJid } from '../../core/jid';
import { weakMapMemoize } from 'reselect';
import type { State } from '../../store/access';
import { FEATURE_CODE, GEOMETRY_TYPE, MAP_ACTION, STATIC_ICONS, writeItem, type MapCommand } from '../drawings/mapCommands';
import type { Content, Moment } from '../drawings/openPage';
import type { AffiliateEntry } from '../sets/types';
import { hasPlace } from './records';
import type { ResourceRecord, TrailPoint } from './slices';

/**
 * The set is remembered for each array, so a changed member list has to be a new array to be
 * noticed.
 */
const membersOf = weakMapMemoize((entries: AffiliateEntry[]) => new Set(entries.map(({ member }) => member)));

const belongsTo = ({ users, affiliations, me }: State, { people }: Content, user: string) => {
  // The default department counts by itself, even where its member list is not loaded.
  if (people.has(users[user]?.defaultDept ?? '')) return true;
  // My own id among the sets stands for me alone. A set without a loaded list has no members here.
  return [...people].some((set) => (set === me ? user === me : affiliations[set] && membersOf(affiliations[set]).has(user)));
};

const isShown = (state: State, content: Content, id: string) => {
  const device = state.resources[id];
  return !!device && device.presence !== 'offline' && hasPlace(device) && belongsTo(state, content, bareJid(id));
};

const iconOf = ({ source, speed, bearing }: ResourceRecord) => {
  if (source !== 'gps') return STATIC_ICONS.DEAD_RECKON_LOCATION;
  // Speed and bearing may be texts. A missing one becomes NaN, fails the comparison and gives the
  // fixed icon; a bearing of 0 is a valid direction.
  return Number(speed) > 0.3 && Number(bearing) >= 0 ? STATIC_ICONS.BEARING_LOCATION : STATIC_ICONS.FIXED_LOCATION;
};

const withHash = (colour?: string) => (colour && !colour.startsWith('#') ? `#${colour}` : colour);

/** The way since then, in pieces. */
const trailOf = (points: TrailPoint[] = [], since: string) => {
  // Points a, b and c with `trailEnd` on b give [[a, b], [c]]. If b is the last one, an empty
  // piece stays at the end.
  const pieces: number[][][] = [[]];
  for (const { lon, lat, timestamp, trailEnd } of points) {
    if (timestamp < since) continue;
    pieces.at(-1)!.push([lon, lat]);
    if (trailEnd) pieces.push([]);
  }
  // The first point that is kept goes into the first piece, so that piece is empty only when there
  // is no point at all.
  return pieces[0].length > 0 ? pieces : undefined;
};

/**
 * The trail goes along only when the device is created; an update carries just the current place.
 */
const draw = (state: State, { trails }: Content, id: string, isNew: boolean): MapCommand => {
  const { users, depts, appInForeground, locations, resources } = state;
  const device = resources[id];
  const user = users[bareJid(id)];
  const isOnline = device.presence === 'online';
  const colours = [
    user?.color,
    depts[user?.defaultDept ?? '']?.color,
    user?.status?.color || QM_ORANGE,
    isOnline ? PRESENCE_ONLINE : PRESENCE_UNAVAILABLE,
  ];
  const props = writeItem(GEOMETRY_TYPE.POINT, FEATURE_CODE.RESOURCE, {
    coordinates: [Number(device.lon), Number(device.lat)],
    icon: iconOf(device),
    colors: colours.map(withHash),
    rotation: Number(device.bearing) || 0,
    label: getAlias(user),
    trailed: appInForeground && isOnline && id in trails,
    trail: isNew && id in trails ? trailOf(locations[id], trails[id]) : undefined,
    isEmergency: device.isEmergency,
  });
  return { type: isNew ? MAP_ACTION.CREATE : MAP_ACTION.UPDATE, id, props };
};

/** Whether a device has to be drawn anew: by itself, by its user or by the colour of the department. */
const hasChanged = (old: State, state: State, id: string) => {
  if (old.resources[id] !== state.resources[id]) return true;
  if (old.users === state.users && old.depts === state.depts) return false;
  const user = state.users[bareJid(id)];
  // The new department serves for both moments: had the user moved to another one, the user record
  // would differ already.
  const colourIn = ({ depts }: State) => depts[user?.defaultDept ?? '']?.color;
  return old.users[bareJid(id)] !== user || colourIn(old) !== colourIn(state);
};

/** What an open page has to hear of people. */
export const changesOfPeople = (before: Moment, now: Moment): MapCommand[] => {
  const [[old, oldContent], [state, content]] = [before, now];
  // Joining or leaving a set changes no device, so it has to be looked for separately, or people
  // would stay on the page or be missing from it.
  const mayComeAndGo =
    !isEqual(oldContent.people, content.people) || [...content.people].some((set) => old.affiliations[set] !== state.affiliations[set]);
  // Cheap way out, before any device is looked at.
  if (!mayComeAndGo && old.resources === state.resources && old.users === state.users && old.depts === state.depts) return [];
  return Object.keys({ ...old.resources, ...state.resources }).flatMap((id) => {
    const isChanged = hasChanged(old, state, id);
    if (!isChanged && !mayComeAndGo) return [];
    const wasShown = isShown(...before, id);
    if (!isShown(...now, id)) return wasShown ? { type: MAP_ACTION.DELETE, id } : [];
    // A device that was hidden must be drawn even if it has not changed itself, as when its user
    // has just joined a set.
    return isChanged || !wasShown ? draw(...now, id, !wasShown) : [];
  });
};
