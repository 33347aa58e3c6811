/*
 * Takes in chat messages, keeps them per conversation, delivers them, and decides who may read
 * them and open the files in them. A request to the chat route becomes a draft for `say`, which
 * runs its checks, stores the message in `world.messages` and only then publishes it and tells the
 * listeners. `historyOf` and `mayOpen` read the same store, so the keys under which `say` files a
 * message decide what they find.
 */
import { beginCall, endCall } from '../presence';
import { item, publish, sessionsOf } from '../push';
import { refuse, text, type Feature } from '../routing';
import { affiliationOf, isCleared, mayTouch } from '../roles';
import { groupsOf, membersOf, wake } from '../sets';
import { bare, kindOf, nameOf, now, type Jid, type Message, type ObjectRecord, type World } from '../world';
import { element } from '../xml';

/** An incident's messages go to everybody who works in it, a private one to its two ends. */
const readersOf = (world: World, to: Jid, from: Jid) => {
  // `from` has to be a JID without a device here, since the result is compared with plain user
  // JIDs. Whoever is in an incident and in one of its groups as well is listed more than once.
  const kind = kindOf(to);
  if (kind === 'user') return [to, from];
  return [to, ...(kind === 'incident' ? groupsOf(world, to).map(({ jid }) => jid) : [])].flatMap((set) => membersOf(world, set));
};

const mayRead = (world: World, user: Jid, set: Jid) =>
  affiliationOf(world, user, set) !== 'none' || (kindOf(set) === 'incident' && readersOf(world, set, user).includes(user));

/** Who gets a message may open the file that came with it, wherever that lies: the app relies on it. */
export const mayOpen = (world: World, user: Jid, object: ObjectRecord) =>
  mayTouch(world, user, object, 'view_object') ||
  (isCleared(world, user, object) &&
    [...world.messages].some(
      ([key, messages]) =>
        (kindOf(key) === 'user' ? key === user : mayRead(world, user, key)) && messages.some(({ attachment }) => attachment === object.jid),
    ));

/** The newest messages of a conversation, or those before a given one; my own JID stands for all private ones. */
export const historyOf = (world: World, user: Jid, key: Jid, number: number, before?: string) => {
  const isPrivate = kindOf(key) === 'user';
  if (!isPrivate && !mayRead(world, user, key)) return [];
  const all = world.messages.get(isPrivate ? user : key) ?? [];
  // Ids are compared as numbers, because as text "9" would come after "10".
  const messages = all.filter(
    ({ id, to, from }) => (!before || Number(id) < Number(before)) && (!isPrivate || key === user || to === key || bare(from) === key),
  );
  // `slice(-0)` would give the whole list, so zero needs a case of its own.
  return number > 0 ? messages.slice(-number) : [];
};

interface Draft {
  target: Jid;
  text: string;
  delay: string;
  broadcast?: boolean;
  attachment?: Jid | null;
}

const EMERGENCY = '(~)EMERGENCY|';
const HIDDEN = /^\(~\)HIDE\|(\d+)\|/;

/** A call for help from one's own workspace has no address: it goes to all of the own department. */
const addressOf = (world: World, sender: Jid, { target, text: body }: Draft) =>
  target === sender && body.startsWith(EMERGENCY) ? world.sets.get(sender)!.defaultDept! : target;

/** Checks, keeps and delivers a message; `from` is a device, so that it can tell the echo of its own. */
export const say = (world: World, from: Jid, draft: Draft) => {
  const { text: body, delay, broadcast = false, attachment = null } = draft;
  const sender = bare(from);
  const target = addressOf(world, sender, draft);
  const kind = kindOf(target);
  const file = attachment ? (world.objects.get(attachment) ?? refuse('There is no such file')) : undefined;
  if (world.sets.get(target)?.active === false || !world.sets.has(target)) refuse('There is no such recipient');
  if (kind !== 'user' && !mayRead(world, sender, target)) refuse(`You are no member of ${nameOf(world, target)}`);
  if (broadcast && kind !== 'incident' && kind !== 'dept') refuse('Only incidents and departments have broadcasts');
  // What `mayOpen` allows is not enough here: somebody who sees a file only through a message
  // cannot send it on.
  if (file && !mayTouch(world, sender, file, 'view_object')) refuse('You may not send this file');
  // `beginCall` below gets this time as a number, so it has to be readable.
  if (Number.isNaN(Date.parse(delay))) refuse('This message has no time');

  const message: Message = {
    id: String(world.nextId()),
    type: ({ user: 'chat', dept: 'agency', group: 'group', incident: 'incident', site: 'group' } as const)[kind],
    to: target,
    toAlias: nameOf(world, target),
    from,
    fromAlias: nameOf(world, sender),
    body,
    delay,
    attachment,
    attachmentInfo: file?.width
      ? { uri: file.uri!, thumbnailUrl: String(file.thumbnail), width: Number(file.width), height: Number(file.height) }
      : null,
  };
  // A private message is filed under both ends, and the set keeps a message to oneself from being
  // filed twice.
  for (const key of kind === 'user' ? new Set([target, sender]) : [target]) {
    world.messages.set(key, [...(world.messages.get(key) ?? []), message]);
    world.changes.get(key)!.chat = now();
  }
  publish(sessionsOf(world, readersOf(world, target, sender)), `${kind}:${target}:chat`, messageItem(message));
  if (body.startsWith(EMERGENCY)) beginCall(world, sender, message.id, Date.parse(delay));
  // A body like "(~)HIDE|1042|" hands 1042 to `endCall`, the counterpart of the message id that
  // `beginCall` gets.
  endCall(world, sender, HIDDEN.exec(body)?.[1] ?? '');
  // The listeners come last and run at once: when one throws, the message is already stored and
  // published, but the caller gets the error.
  world.listeners.forEach((listen) => listen(message));
  return message;
};

/**
 * In groups and incidents `from` becomes the conversation, a slash and the sending device;
 * elsewhere it is the device alone.
 */
const messageItem = ({ id, type, to, toAlias, from, fromAlias, body, delay, attachment, attachmentInfo }: Message) =>
  item(
    id,
    element(
      'message',
      { id, type, to, to_alias: toAlias, from: type === 'group' || type === 'incident' ? `${to}/${from}` : from, from_alias: fromAlias },
      element('body', {}, body),
      element('delay', { xmlns: 'urn:xmpp:delay', stamp: delay }),
      attachment ? element('attachment', { jid: attachment }) : null,
      attachmentInfo ? element('attachment_info', { ...attachmentInfo }) : null,
    ),
  );

export const chat: Feature = {
  routes: {
    'POST /api/groups/chat/set': ({ world, session, user, fields }) => {
      const attachment = fields.get('attachment');
      const draft = {
        target: text(fields, 'target'),
        delay: text(fields, 'delay'),
        broadcast: fields.get('broadcast') === 'true',
        attachment,
      };
      say(world, `${user}/${session.resource}`, { ...draft, text: attachment ? (fields.get('text') ?? '') : text(fields, 'text') });
      // Reached only when `say` has refused nothing.
      wake(world, draft.target, user, 'chat');
    },
  },
};
