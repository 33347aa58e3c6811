import { sameLogin } from '../core/loginNumber';
import { pickBy } from '../core/utils';
import { CrashReporter } from '../platform/crash';
import type { ExternalIntegration } from './account/slices';
import type { MessageRecord } from './chat/message';
import type { AnnotationFeature } from './drawings/feature';
import type { NodeId, ObjectRecord } from './files/types';
import type { ResourceUpdate } from './positions/slices';
import type { IncomingAffiliate, QuickText, SetKind, SetRecord } from './sets/types';

/** What the server pushes, by what it is about. */
export type Pushes = {
  profile: { set: SetRecord; type: Exclude<SetKind, 'site'> };
  affiliation: { setJid: string; affiliations: IncomingAffiliate[] };
  invite: { invitee: string; status: string; targetId: string; targetName: string };
  /** An object in the container that the node names, or places that are gone. */
  file: { node: string; object: ObjectRecord } | { retracted: NodeId[] };
  sitrep: ObjectRecord;
  drawing: { jid: string; feature: AnnotationFeature } | { jid: string; removed: string };
  message: MessageRecord;
  quickTexts: QuickText[];
  /** Where a device is, whether it is online, or that its position is gone. */
  resource: ResourceUpdate | { id: string; retracted: true };
  /** Somebody wants to know where I am. */
  locationRequest: true;
  externalLocations: { integrationId: string; resources: Record<string, { full_jid: string }> };
  metadata: Record<string, { id: string }>;
  vigilance: { jid: string; state: string };
  upload: { id: string; update: { state: string; uri?: string; error?: string } };
  task: { id: string; result: unknown };
  integration: { integration: ExternalIntegration; change: 'new_integration' | 'remove_integration' };
};
type Listeners = { [K in keyof Pushes]: (pushes: Pushes[K][]) => void };
type Waiting = { [K in keyof Pushes]?: Pushes[K][] };

const MOMENT = 50;

/** A log-in loads these too. What is pushed of them while its answers are on their way is newer, and would be undone by them. */
const LOADED = new Set<string>(['profile', 'affiliation', 'invite', 'quickTexts', 'integration'] satisfies (keyof Pushes)[]);

let listeners: Partial<Listeners> = {};
let waiting: Waiting = {};
let current = sameLogin();
let timer: ReturnType<typeof setTimeout> | undefined;
let isLoading = false;

/** The listeners are told in the order of this table: who knows a set can make sense of its members. */
export const listenToPushes = (given: Listeners) => {
  listeners = given;
};

const deliver = <K extends keyof Pushes>(kind: K, pushes?: Pushes[K][]) => {
  try {
    if (pushes) listeners[kind]?.(pushes);
  } catch (error) {
    CrashReporter.report(error);
  }
};

const isHeld = (kind: string) => isLoading && LOADED.has(kind);

export const deliverPushes = () => {
  const pushes = waiting;
  waiting = pickBy(pushes, (_, kind) => isHeld(kind));
  clearTimeout(timer);
  timer = undefined;
  if (current()) for (const kind of Object.keys(listeners) as (keyof Pushes)[]) if (!isHeld(kind)) deliver(kind, pushes[kind]);
};

export const releasePushes = () => {
  isLoading = false;
  deliverPushes();
};

/** Until `releasePushes`, what a log-in loads changes by its answers alone. */
export const holdPushes = () => {
  releasePushes();
  isLoading = true;
};

/** Hands on what has been pushed, together with what else comes within a moment: a burst becomes one store change. */
export const push = <K extends keyof Pushes>(kind: K, pushed: Pushes[K]) => {
  if (!current()) waiting = {};
  current = sameLogin();
  const pushes: Pushes[K][] = waiting[kind] ?? [];
  pushes.push(pushed);
  waiting[kind] = pushes as Waiting[K];
  timer ??= setTimeout(deliverPushes, MOMENT);
};
