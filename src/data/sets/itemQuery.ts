import { pickBy } from '../../core/utils';
import { ApiEndpoints } from '../../net/endpoints';
import { createQuestions } from '../../net/question';
import { fetchAccepted, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { CrashReporter } from '../../platform/crash';
import { checkedObjects } from '../files/checkedObject';
import { ARCHIVE_KEY } from '../files/objectSlices';
import { state } from '../../store/access';
import { askForFiles } from '../files/questions';
import type { ObjectRecord } from '../files/types';
import type { SitrepType } from '../reports/slices';
import { checkedMembers, checkedSets, dropNulls } from './checked';
import { profileEdits } from './profileEdits';
import type { IncomingAffiliate, IncomingSets, InviteRecord, RoleDefinition, SetRecord } from './types';

/** A set's JID → 1 for its record alone, or the terms wanted: {affiliates: 1, "chat(number=10)": 1}. */
export type ItemQuery = Record<string, 1 | Record<string, 1>>;

/** What is answered about one set: a field per term, under the term's own text. */
export type QueryEntry = {
  jid: string;
  affiliates?: IncomingAffiliate[];
  invites?: Record<string, InviteRecord>;
  containerTimestamp?: string;
  [term: string]: any;
};

type Answer = {
  success: true;
  /** The records of every set that the answer names. */
  users?: IncomingSets;
  groups?: IncomingSets;
  depts?: IncomingSets;
  incidents?: IncomingSets;
};
export type ItemQueryReply = Answer & { query?: Record<string, QueryEntry> };

/** A set of mine in the log-in answer, with its chat history under a key that begins with "chat". */
export type ContainerEntry = QueryEntry & { notificationTimestamps?: { file?: string; chat?: string } };
/** My department, with what the server tells only its own people. */
type MyDepartment = SetRecord & {
  sitreptypes?: SitrepType[];
  iconPalettes?: Record<string, any>;
  /** Type → integration → what it holds for this department. */
  externalIntegrationsData?: Record<string, Record<string, object>>;
};
type MyEntry = ContainerEntry & {
  defaultDept: MyDepartment;
  'groups(mine)': ContainerEntry[];
  'incidents(mine)': ContainerEntry[];
  depts?: ContainerEntry[];
  invites?: Record<string, InviteRecord>;
  roles: { definitions: Record<string, RoleDefinition[]>; roles: Record<string, Record<string, string[]>> };
};
export type LoginItemsReply = Required<Answer> & { query: { me: MyEntry; site?: SetRecord } };

export const LARGE_QUERY_TIMEOUT = 60_000;

/** Told of by the profiles themselves: what the store holds of the same sets may be older than an answer. */
const profiles = createQuestions<Partial<SetRecord>>();
export const noteProfiles = (sets: SetRecord[]) => profiles.tell(...sets);

const KINDS = ['users', 'groups', 'depts', 'incidents'] as const;

const answerTo = async (fields: Record<string, string | boolean>, timeout?: number) => {
  const answer = await fetchAccepted<any>(buildEndpoint(ApiEndpoints.REQUEST_ITEMS), post(fields), timeout);
  if (answer.success !== true) throw new RequestError('No success', { status: 200, reason: answer.reason });
  for (const kind of KINDS) if (kind in answer) answer[kind] = checkedSets(answer[kind]);
  return answer;
};

/** Also gives what I have changed about myself and the server has not accepted yet. That shows here, and stays. */
const withMyEdits = async (request: Promise<any>) => {
  const [answer, { me }] = [await request, state()];
  return { answer, me, edits: me in (answer.users ?? {}) && (await profileEdits().get(me).catch(CrashReporter.report)) };
};

/** The answer, with what has been heard of its sets since the question. */
const newestAnswerTo = async (fields: Record<string, string | boolean>, timeout?: number) => {
  const setsIn = (told: any): Partial<SetRecord>[] => KINDS.flatMap((kind) => Object.values(told[kind] ?? {}));
  const { answer: given, newer } = await profiles.ask(withMyEdits(answerTo(fields, timeout)), ({ answer }) => setsIn(answer));
  for (const set of newer) {
    const sets: IncomingSets | undefined = KINDS.map((kind) => given.answer[kind]).find((named) => named && set.jid! in named);
    if (sets) sets[set.jid!] = { ...sets[set.jid!], ...set };
  }
  return given;
};

const ask = async <R>(fields: Record<string, string | boolean>, timeout?: number): Promise<R> => {
  const { answer, me, edits } = await newestAnswerTo(fields, timeout);
  if (edits) answer.users[me] = { ...answer.users[me], ...edits };
  dropNulls(answer.query ?? {});
  for (const entry of Object.values<QueryEntry>(answer.query ?? {})) {
    for (const term in entry) {
      // What may not be read holds an error instead of its list.
      if (!Array.isArray(entry[term])) continue;
      if (term.startsWith('files')) entry[term] = checkedObjects(entry[term]);
      if (term.startsWith('affiliates')) entry[term] = checkedMembers(entry[term]);
    }
  }
  return answer;
};

export const requestItems = (query: ItemQuery, timeout?: number) => ask<ItemQueryReply>({ q: JSON.stringify(query) }, timeout);

/** Somebody's profile as the server has it, whatever shows here. */
export const requestProfile = async (jid: string): Promise<Partial<SetRecord> | undefined> =>
  (await newestAnswerTo({ q: JSON.stringify({ [jid]: 1 }) })).answer.users?.[jid];

const NO_SETS = { users: {}, groups: {}, depts: {}, incidents: {} };
const NO_PLACES = { 'groups(mine)': [], 'incidents(mine)': [] };
const NO_ROLES = { definitions: {}, roles: {} };

/** Everything that a client needs to know of my organisation to start with. What the server leaves out is empty. */
export const loginRequestItems = async (): Promise<LoginItemsReply> => {
  const { query, ...sets } = await ask<any>({ login: true, interface: 'hh' });
  const me = { ...NO_PLACES, ...query.me, roles: { ...NO_ROLES, ...query.me.roles } };
  return { ...NO_SETS, ...sets, query: { ...query, me } };
};

export type FileListing = {
  /** Folder → what it holds. */
  files: Record<string, ObjectRecord[]>;
  /** Set → when its container last changed. */
  timestamps: Record<string, string>;
  /** The sets whose listing is complete; the server may refuse one of several. */
  listed: string[];
};

/** An answer to the terms "files(…)" and "containerTimestamp". */
export const readListing = ({ query = {} }: ItemQueryReply, current = (objects: ObjectRecord[]) => objects): FileListing => {
  const listing: FileListing = { files: {}, timestamps: {}, listed: [] };
  for (const entry of Object.values(query)) {
    listing.timestamps[entry.jid] = entry.containerTimestamp ?? '';
    const objects: unknown = entry[Object.keys(entry).find((term) => term.startsWith('files')) ?? ''];
    if (!Array.isArray(objects)) continue;
    listing.listed.push(entry.jid);
    const folders: Record<string, ObjectRecord[]> = {};
    for (const object of current(objects)) (folders[object.parentNodeId ?? ''] ??= []).push(object);
    Object.assign(listing.files, folders);
  }
  return listing;
};

/** Everything in the share containers, or the archives, of some sets. */
export const fetchFiles = async (sets: Record<string, SetRecord>, archive = false): Promise<FileListing> => {
  const terms = ({ archiveNodeId, rootNodeId }: SetRecord) => ({
    [`files(nodeId=${archive ? archiveNodeId : rootNodeId},recursive)`]: 1 as const,
    containerTimestamp: 1 as const,
  });
  const query = Object.fromEntries(Object.entries(sets).map(([jid, set]) => [jid, terms(set)]));
  const keyOf = (jid: string) => (archive ? jid + ARCHIVE_KEY : jid);
  const { answer, current, newer } = await askForFiles(requestItems(query, LARGE_QUERY_TIMEOUT), ...Object.keys(sets).map(keyOf));
  // A later question has been answered sooner.
  return readListing({ ...answer, query: pickBy(answer.query, ({ jid }) => !newer.has(keyOf(jid))) }, current);
};
