import { inOneLine } from '../platform/longText';
import { getAlias, type Named } from './alias';

type JidRecord = { jid?: unknown } & Named;

const inClass = (name: string) => (jid: unknown) => typeof jid === 'string' && jid.includes(`@${name}.`);

export const isGroupJid = inClass('group');
export const isIncidentJid = inClass('incident');
export const isDeptJid = inClass('agency');
/** Everything whose domain is none of the classes counts, a site too. */
export const isUserJid = (jid: unknown) => typeof jid === 'string' && /@(?!object|incident|agency|group|srtype)/.test(jid);

const recordIs = (test: (jid: unknown) => boolean) => (record?: JidRecord | null) => !!record && test(record.jid);

export const isUser = recordIs(isUserJid);
export const isDept = recordIs(isDeptJid);
export const isIncident = recordIs(isIncidentJid);
export const isImt = isIncident;
export const isGroup = recordIs(isGroupJid);
export const isSet = (record?: JidRecord | null) => isUser(record) || isDept(record) || isIncident(record) || isGroup(record);

export const getDisplayName = (record: Named) => (record.name ? inOneLine(record.name) : getAlias(record));

/** Whose record has not come goes by the name in the JID. */
export const nameOrJid = (record: Named | undefined, jid: string) => (record ? getDisplayName(record) : jid.split('@', 1)[0]);

export const getSetType = (record: JidRecord) => {
  if (isGroup(record)) return 'group';
  if (isIncident(record)) return 'incident';
  if (isDept(record)) return 'department';
  return 'alias' in record ? 'user' : undefined;
};

/** The JID of a user without the device's resource. */
export const bareJid = (jid: string) => jid.split('/', 1)[0];

/** The user and the device. The server may put the set in front, and people name their devices: after somebody else, with a "/" too. */
export const senderOf = (from: string) => from.replace(/^[^/@]*@(group|incident|agency|site)\.[^/]*\//, '');
