import { weakMapMemoize } from 'reselect';
import { bareJid } from '../../core/jid';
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

const keepDevices = keepInner<Devices>();

/** User → full JID → device, of the users that the store knows. */
export const resourcesByJid = createSelector(
  [(state) => state.resources, (state) => state.users, (state) => state.depts],
  (resources, users, depts) => {
    const byUser: Record<string, Devices> = {};
    for (const id of Object.keys(resources)) {
      const jid = bareJid(id);
      const user = users[jid];
      if (user) (byUser[jid] ??= {})[id] = withUser(resources[id], user, depts[user.defaultDept ?? '']);
    }
    return keepDevices(byUser);
  },
);

/** The devices to show for the active workspace: in my own all of mine, elsewhere those of its members that are not offline. */
export const activeGroupResources = createSelector(
  [resourcesByJid, (state) => state.activeGroups[0], (state) => state.affiliations[state.activeGroups[0]], (state) => state.me],
  (byUser, active, members = [], me): Devices => {
    if (active === me) return byUser[me] ?? {};
    const devices = members.flatMap(({ user }) => Object.entries(byUser[user] ?? {}));
    return Object.fromEntries(devices.filter(([, { presence }]) => presence !== 'offline'));
  },
);
