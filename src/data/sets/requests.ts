import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, get, post, unlessDone, withQuery } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { requestItems } from './itemQuery';
import type { SetRecord } from './types';

type SetKind = 'group' | 'incident';
type Fields = Parameters<typeof post>[0];

export type Reply = { success?: boolean; reason?: string };
export type TaskReply = Reply & { task_id?: string };
/** A new set stands under one of two names. */
export type NewSetReply = TaskReply & { result?: SetRecord; profile?: SetRecord };
type AffiliatesReply = TaskReply & { not_permitted_users?: string[] };
/** Several members of one set who are to get the same affiliation. */
export type AffiliationEntry = { jid: string; members: string[]; affiliation: string };

/** The server takes its time over these, and so does the answer. */
const PATIENCE = 60_000;

const ask = <T extends Reply>(path: string, fields: Fields) => fetchAccepted<T>(buildEndpoint(path), post(fields), PATIENCE);

const LEAVE = { group: ApiEndpoints.GROUP_INVITE_LEAVE, incident: ApiEndpoints.INCIDENT_INVITE_LEAVE };
const INVITES = {
  group: { accept: ApiEndpoints.GROUP_INVITE_ACCEPT, decline: ApiEndpoints.GROUP_INVITE_DECLINE },
  incident: { accept: ApiEndpoints.INCIDENT_INVITE_ACCEPT, decline: ApiEndpoints.INCIDENT_INVITE_DECLINE },
};
/** The two kinds name the same things differently. */
const KINDS = {
  group: {
    deactivate: { path: ApiEndpoints.GROUP_DEACTIVATE, set: 'group' },
    members: 'userlist',
    affiliates: [ApiEndpoints.GROUP_UPDATE_AFFILIATES, ApiEndpoints.GROUP_UPDATE_AFFILIATES_ASYNC],
  },
  incident: {
    deactivate: { path: ApiEndpoints.INCIDENT_DEACTIVATE, set: 'jid' },
    members: 'members',
    affiliates: [ApiEndpoints.INCIDENT_UPDATE_AFFILIATES, ApiEndpoints.INCIDENT_UPDATE_AFFILIATES_ASYNC],
  },
};

/** As the server has it now, if it has it still. */
export const requestSet = async (jid: string) => {
  const { groups, incidents } = await requestItems({ [jid]: 1 });
  return { ...groups, ...incidents }[jid];
};

const isMember = async (jid: string) => !['none', 'invited', 'declined'].includes((await requestSet(jid))?.myAffiliation ?? 'none');

/** Lets me into a set or out of it. */
const comeOrGo = (path: string, jid: string, comes: boolean) =>
  unlessDone(fetchAccepted(withQuery(buildEndpoint(path), { jid }), get()), async () => (await isMember(jid)) === comes);

export const GroupApi = {
  createGroup: (dept: string, name: string) => fetchAccepted<NewSetReply>(buildEndpoint(ApiEndpoints.GROUP_CREATE), post({ dept, name })),

  /** Archives a set, or deletes it. */
  deactivate: (kind: SetKind, jid: string, archive: boolean) => {
    const { path, set } = KINDS[kind].deactivate;
    return unlessDone(ask(path, { [set]: jid, archive: archive ? 't' : 'f' }), async () => !(await requestSet(jid))?.active);
  },

  /** Asks the members where they are. */
  groupCheckout: (jid: string) => ask(ApiEndpoints.GROUP_CHECKOUT, { data: JSON.stringify([jid]) }),

  leaveInvitedSet: (kind: string, jid: string) => comeOrGo(kind === 'incident' ? LEAVE.incident : LEAVE.group, jid, false),

  sendSmsAlert: ({ recipients, ...alert }: { msg: string; recipients: string[]; status_requested: boolean | string }) =>
    fetchAccepted(buildEndpoint(ApiEndpoints.SUMMON), post({ ...alert, recipients: JSON.stringify(recipients) })),

  setGroupMode: (change: { group: string; mode: 'tactical' | 'normal' }) => ask(ApiEndpoints.GROUP_SET_MODE, change),

  /** On an asynchronous server the answer names the task to wait for. */
  updateAffiliates: (kind: SetKind, entries: AffiliationEntry | AffiliationEntry[], transferManager = true, isAsync = false) => {
    const { members: memberField, affiliates } = KINDS[kind];
    const data = [entries].flat().map(({ jid, members, affiliation }) => ({ [kind]: jid, [memberField]: members, affiliation }));
    return ask<AffiliatesReply>(affiliates[isAsync ? 1 : 0], { data: JSON.stringify(data), transfer_manager: transferManager });
  },

  /** Everything but an acceptance declines. */
  updateInviteRequest: (kind: SetKind, jid: string, action: string) =>
    action === 'accept'
      ? comeOrGo(INVITES[kind].accept, jid, true)
      : fetchAccepted(withQuery(buildEndpoint(INVITES[kind].decline), { jid }), get()),
};
