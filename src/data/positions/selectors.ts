import { weakMapMemoize } from 'reselect';
import { bareJid } from '../../core/jid';
import { mapValues } from '../../core/utils';
import type { State } from '../../store/access';
import { createSelector, keepInner } from '../../store/createSelector';
import type { SetRecord } from '../sets/types';
import type { ResourceRecord } from './slices';

/** A device with its owner, whose `dept` is the record of the default department. */
export type UserResource = ResourceRecord & {
  username?: string;
  alias?: string;
  user: Omit<SetRecord, 'dept'> & { dept?: SetRecord };
  isMoving: boolean;
};
type Devices = Record<string, UserResource>;
type Resources = Record<string, ResourceRecord>;

const withDept = weakMapMemoize((user: SetRecord, dept?: SetRecord) => ({ ...user, dept }));

/** The same object as long as the device, its owner and the owner's department are. */
const withUser = weakMapMemoize((resource: ResourceRecord, user: SetRecord, dept?: SetRecord): UserResource => ({
  ...resource,
  username: user.username,
  alias: user.alias,
  user: withDept(user, dept),
  isMoving: Number(resource.bearing) > 0 && Number(resource.speed) > 0.3,
}));

/** This device. */
export const myPrimaryResource = ({ me, myResource, resources }: State): ResourceRecord | undefined => resources[`${me}/${myResource}`];

const keepResources = keepInner<Resources>();

const byOwner = createSelector([(state) => state.resources], (resources) => {
  const byUser: Record<string, Resources> = {};
  for (const id of Object.keys(resources)) (byUser[bareJid(id)] ??= {})[id] = resources[id];
  return keepResources(byUser);
});

const devicesOf = weakMapMemoize((resources: Resources, user: SetRecord, dept?: SetRecord): Devices =>
  mapValues(resources, (resource) => withUser(resource, user, dept)),
);

/** User → full JID → device, of the users that the store knows. */
export const resourcesByJid = createSelector([byOwner, (state) => state.users, (state) => state.depts], (resources, users, depts) => {
  const byUser: Record<string, Devices> = {};
  for (const jid of Object.keys(resources)) {
    const user = users[jid];
    if (user) byUser[jid] = devicesOf(resources[jid], user, depts[user.defaultDept ?? '']);
  }
  return byUser;
});

/** The devices to show for the active workspace: in my own all of mine, elsewhere those of its members that are not offline. */
export const activeGroupResources = createSelector(
  [resourcesByJid, (state) => state.activeGroups[0], (state) => state.affiliations[state.activeGroups[0]], (state) => state.me],
  (byUser, active, members = [], me): Devices => {
    if (active === me) return byUser[me] ?? {};
    const devices = members.flatMap(({ user }) => Object.entries(byUser[user] ?? {}));
    return Object.fromEntries(devices.filter(([, { presence }]) => presence !== 'offline'));
  },
);
