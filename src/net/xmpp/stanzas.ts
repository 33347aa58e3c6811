/*
 * Builds the texts that the client sends, from the framing and log-in to pings, presence and
 * positions. Values go through one escaping template, so names and JSON cannot break out of their
 * element; the fixed texts need none.
 */
import { encode } from 'js-base64';
import escape from 'lodash/escape';
import { uuid } from '../../core/utils';

/** XML in which everything that is filled in has been escaped. */
const xml = (pieces: TemplateStringsArray, ...values: unknown[]) =>
  String.raw({ raw: pieces }, ...values.map((value) => escape(String(value))));

/**
 * Goes on counting across connections, so a late answer cannot carry the number of a newer
 * question.
 */
let nextId = 1;

/** What this client says, each as one element without blanks between its parts. */
export const stanzas = {
  open: (domain: string) => xml`<open xmlns="urn:ietf:params:xml:ns:xmpp-framing" to="${domain}" version="1.0" />`,
  // The name and the token each follow a NUL, and the part before the first stays empty, as SASL
  // PLAIN has it. The Base64 is made from UTF-8.
  auth: (username: string, token: string) =>
    xml`<auth xmlns="urn:ietf:params:xml:ns:xmpp-sasl" mechanism="PLAIN">${encode(`\0${username}\0${token}`)}</auth>`,
  bind: (resource: string) =>
    xml`<iq type="set" id="${nextId++}"><bind xmlns="urn:ietf:params:xml:ns:xmpp-bind"><resource>${resource}</resource></bind></iq>`,
  session: (domain: string) =>
    xml`<iq to="${domain}" type="set" id="${nextId++}"><session xmlns="urn:ietf:params:xml:ns:xmpp-session"/></iq>`,
  available: () => '<presence/>',
  unavailable: () => '<presence type="unavailable"/>',
  refreshPresence: () => '<refresh_presence xmlns="jabber:client" />',
  // A caller that waits for the answer gives its own id and finds it again in the reply. Otherwise
  // the next number is taken.
  ping: (id: string | number = nextId++) => xml`<iq type="get" id="${id}"><ping xmlns="urn:xmpp:ping"/></iq>`,
  pong: (id: string, to: string) => xml`<iq type="result" id="${id}" to="${to}"/>`,
  time: (domain: string) =>
    xml`<iq type="get" id="${uuid()}:requestServerTime" to="${domain}" xmlns="jabber:client"><time xmlns="urn:xmpp:time"/></iq>`,
  location: (payload: object) => xml`<location xmlns="jabber:client" client_id="${uuid()}">${JSON.stringify(payload)}</location>`,
  ownLocation: (record: object) => xml`<own_location xmlns="jabber:client">${JSON.stringify(record)}</own_location>`,
};
