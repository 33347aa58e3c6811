import { element, type Xml } from './xml';
import type { Jid, Session, World } from './world';

const PUBSUB = 'http://jabber.org/protocol/pubsub#event';

/** The present devices of these users. */
export const sessionsOf = (world: World, users: Iterable<Jid>) => {
  const wanted = new Set(users);
  return [...world.sessions.values()].filter((session) => session.send && wanted.has(session.user));
};

/** Publishes items under a node. Whoever caused the change gets them too: a client changes its own screen only then. */
export const publish = (sessions: Iterable<Session>, node: string, ...items: Xml[]) => {
  const event = element('event', { xmlns: PUBSUB }, element('items', { node }, ...items));
  for (const { send, user, resource } of sessions) {
    const from = `pubsub.${user.split('@')[1]}`;
    send?.(element('message', { xmlns: 'jabber:client', from, to: `${user}/${resource}` }, event).xml);
  }
};

export const item = (id: string | undefined, ...children: (Xml | string)[]) => element('item', { id }, ...children);
export const retract = (id: string | number) => element('retract', { id });
