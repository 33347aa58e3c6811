import omit from 'lodash/omit';
import pick from 'lodash/pick';
import { mapValues, pickBy } from '../../../src/core/utils';
import { readHistory, messageVersion } from '../../../src/data/chat/message';
import { addHistories } from '../../../src/data/chat/actions';
import { QM_SITREP } from '../../../src/data/files/objectTypes';
import { getSitrep } from '../../../src/data/reports/actions';
import { requestItems } from '../../../src/data/sets/itemQuery';
import { myGroups } from '../../../src/data/sets/selectors';
import { KEPT } from '../../../src/data/storedSettings';
import { untilAnswered } from '../../../src/net/question';
import { dispatch, state } from '../../../src/store/access';

/** Subject → its name → what the phone shows of it. */
export type Sight = Record<string, Record<string, unknown>>;

/** What was written on this phone holds more than what has come from the server. */
const OWN = new Set([
  'files_added',
  'files_removed',
  'id',
  'meta',
  'pendingSubmit',
  'nodeId',
  'parentNodeId',
  'synced',
  '_read',
  'retracted',
  'data',
]);
const isShared = (_: unknown, name: string) => !OWN.has(name);

/** A field without a value is missing from some answers, and empty in others. */
const isSaid = (value: unknown) => value !== null && value !== false && value !== '' && value !== 0;
/** Each session gets one of its own. */
const isSecret = (name: string) => name === 'token';

const byName = <T>(list: T[] | undefined, nameOf: (one: T) => string) => Object.fromEntries((list ?? []).map((one) => [nameOf(one), one]));

/**
 * Everything that a person can look at on this phone, without what only the phone itself notes about it. `devices` are those that are
 * compared: each is somewhere only for the other.
 */
export const look = (devices: string[]): Sight => {
  const { me, users, depts, defaultDept, affiliations, invites, permissions, objects, chat, whiteboards, teamLists } = state();
  const { resources, sitreps, settings, statusColors, sitrepTypes, vigilance, roles, iconPalettes, lifecycle } = state();
  const sets = myGroups(state());
  const isOpen = (jid: string) => jid in permissions;
  const maps = Object.values(sets).flatMap(({ map }) => map ?? []);
  const sight: Sight = {
    sets: mapValues(sets, ({ synced, ...set }) => set),
    // Only my own sign of life is ever asked for, and that is told apart from my record.
    people: mapValues(users, ({ vigilanceState, ...user }) => user),
    departments: depts,
    members: mapValues(pick(affiliations, [...Object.keys(sets), defaultDept]), (entries) =>
      mapValues(
        byName(entries, ({ member }) => member),
        ({ affiliation, invited }) => ({ affiliation, invited: !!invited }),
      ),
    ),
    // Only to whoever is invited a set shows by the name in the invitation.
    invitations: mapValues(
      pickBy(invites, (people) => Object.keys(people).length > 0),
      (people) => mapValues(people, ({ name, ...invite }, invitee) => (invitee === me ? { name, ...invite } : invite)),
    ),
    deadlines: pick(lifecycle.status.byGroupId, Object.keys(sets)),
    rights: pick(permissions, Object.keys(sets)),
    roles: mapValues(roles, (kind) => pick(kind, [...Object.keys(sets), me])),
    files: mapValues(
      pickBy(objects.toJSON(), ({ nodes }) => nodes?.some(({ owner }) => isOpen(owner))),
      ({ nodes, shared_with, ...object }) => ({
        ...pickBy(object, isShared),
        nodes: byName(
          nodes?.filter(({ owner }) => isOpen(owner)),
          ({ nodeId }) => String(nodeId),
        ),
        shared_with: byName(shared_with, (share) => share.shared_with),
      }),
    ),
    conversations: mapValues(pick(chat, [...Object.keys(sets), me, defaultDept]), (messages) =>
      mapValues(messages, ({ arrived, ...message }) => message),
    ),
    drawings: mapValues(pick(whiteboards, maps), ({ features }) => features),
    reports: mapValues(
      pickBy(sitreps, (_, jid) => !!objects.get(jid)?.nodes?.some(({ owner }) => isOpen(owner))),
      // Where it lies, and with whom it is shared, is told with the files.
      ({ data, ...report }) => ({ ...pickBy<unknown>(omit(report, 'nodes', 'shared_with', 'shared_by_info'), isShared), data }),
    ),
    teamLists: mapValues(teamLists, ({ data }) => byName(data as { jid: string }[], ({ jid }) => jid)),
    places: mapValues(
      pickBy(resources, ({ presence, lat }, id) => !devices.includes(id) && (presence || lat)),
      // Without a place only the device itself shows. What is pushed are texts.
      (device) =>
        mapValues(device.lat ? device : pick(device, 'presence', 'dept'), (value) =>
          Number(value) || value === '0' ? Number(value) : value,
        ),
    ),
    settings: { settings, statusColors, sitrepTypes, vigilance, iconPalettes, defaultDept },
  };
  return JSON.parse(JSON.stringify(sight, (name, value) => (isSaid(value) && !isSecret(name) ? value : undefined)));
};
export const device = () => `${state().me}/${state().myResource}`;

/**
 * What the account keeps on this phone, and which sets have a mark because of something new: that follows from how far each has been seen.
 * An invitation has its mark again after a start.
 */
export const kept = (): Sight => {
  const { newMessages, newGroups } = state();
  const { containerState, ...others } = KEPT;
  return JSON.parse(
    JSON.stringify({
      kept: mapValues(others, (_, name) => state()[name as 'camera']),
      marked: { ...newMessages, ...pick(newGroups, Object.keys(myGroups(state()))) },
    }),
  );
};

/** Opens every report. */
export const openReports = () =>
  Promise.all(
    state()
      .objects.values()
      .map(({ type, jid, pending }) => type === QM_SITREP && !pending && dispatch(getSitrep(jid))),
  );

const ALL = 'chat(number=9999)';

/** Scrolls back to the first message of every conversation. */
export const readEverything = async () => {
  const { me, defaultDept } = state();
  const sets = [me, defaultDept, ...Object.keys(myGroups(state()))];
  const { query } = await untilAnswered(() => requestItems(Object.fromEntries(sets.map((jid) => [jid, { [ALL]: 1 }]))));
  dispatch(addHistories(sets.map((jid) => [jid, readHistory(messageVersion(state()), query?.[jid]?.[ALL])])));
};
