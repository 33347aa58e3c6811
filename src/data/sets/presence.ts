import type { ResourceRecord } from '../positions/slices';

export type Presence = 'Available' | 'Online' | 'Unavailable' | 'Offline';

/** User → full JID → device. */
type ResourcesByUser = Record<string, Record<string, Pick<ResourceRecord, 'presence'>>>;

const BEST_FIRST: Presence[] = ['Available', 'Online', 'Unavailable'];

/** The best presence among a user's devices. */
export const getUserPresence = (user: { jid: string }, resources: ResourcesByUser): Presence => {
  const seen = new Set(Object.values(resources[user.jid] ?? {}).map(({ presence }) => presence));
  return BEST_FIRST.find((presence) => seen.has(presence.toLowerCase())) ?? 'Offline';
};

/** Whether somebody has a phone at hand; those come first in lists. */
export const isAtHand = ({ presence }: { presence?: Presence }) => presence === 'Online' || presence === 'Unavailable';

export const getUserStatus = <S>(user: { status?: S }) => user.status;

/** "hh" is this app, "cc" the desktop client. */
export const getClientType = (resource?: { full_jid?: string } | null) => {
  const name = resource?.full_jid?.split('/')[1];
  return name === undefined ? false : name.split('.', 1)[0];
};
