/*
 * Measures the way of a pushed frame from its text into the store: first in bursts of 1,000, then
 * one by one with the selectors read after each. `KINDS` writes the texts while the clock stands
 * still, and `receive` parses, handles and delivers them. Some kinds look up ids in the current
 * state, so the store has to be filled before they are written. Each burst gets a store filled
 * anew, while the single pushes share one that keeps what came before.
 */
import * as selectors from '../testing/selectors';
import { AppStore } from '../../src/root/store';
import type { State } from '../../src/store/access';
import { DOMParser } from '../../src/core/xml';
import { handleFrame } from '../../src/data/frames';
import { configureListeners } from '../../src/data/listeners';
import { deliverPushes } from '../../src/data/pushes';
import { median, repeat, time, type Figure, type Measurement } from './measure';
import { startAnew } from './organisation';

const { dispatch, getState } = AppStore;
const COUNT = 1000;
const GROUP = 'r7@group.localhost';
const PERSON = 'p7@localhost';
const SENDER = `${PERSON}/hh.1`;

/**
 * `item` starts inside the id attribute and has to close the quote and the tag itself:
 * `o"><object` becomes `<item id="o"><object`. That lets a drawing add its publisher as a further
 * attribute.
 */
const frame = (node: string, item: string) =>
  `<message xmlns="jabber:client"><event><items node="${node}"><item id="${item}</item></items></event></message>`;
const profile = (node: string, type: string, set: object) =>
  frame(`${node}:profile`, `p"><json class="qm:${type}-profile">${JSON.stringify(set)}</json>`);

/** A frame of each kind; the number makes it new. */
const KINDS: Record<string, (number: number) => string> = {
  message: (id) =>
    frame(
      `group:${GROUP}:chat`,
      `${id}"><message id="${id}" type="group" to="${GROUP}" from="${GROUP}/${SENDER}"><body>Hydrant ${id} works.</body>` +
        '<delay xmlns="urn:xmpp:delay" stamp="2027-01-01T12:00:00Z"/></message>',
    ),
  file: (id) => {
    // Read when the text is written, not when the module loads: before the store is filled there
    // is no such group, and this would throw.
    const root = getState().groups[GROUP].rootNodeId;
    const nodes = JSON.stringify([{ nodeId: id, parentNodeId: root, owner: GROUP, tree_path: [id, root] }]);
    const fields = `<name>${id}.jpg</name><type>image/jpeg</type><uri>f/${id}.jpg</uri><modified_by>${SENDER}</modified_by>`;
    return frame(
      `group:${GROUP}:objects?type=share`,
      `o"><object id="${id}@object.localhost" protected="False">${fields}<nodes>${nodes}</nodes></object>`,
    );
  },
  drawing: (id) =>
    frame(
      `object:${getState().groups[GROUP].map}`,
      `${id}" publisher="${SENDER}"><feature xmlns="ostrevan:wb"><text value="Exit ${id}"><coordinates>4.9,52.37</coordinates>` +
        '<properties><type data_type="str">text</type><textSize data_type="int">1</textSize></properties></text></feature>',
    ),
  // A thousand numbers in a row give a thousand different people: 1,000,001 becomes p2, 1,000,999
  // becomes p1000 and 1,001,000 becomes p1.
  position: (id) =>
    frame(
      'ostrevan:loc',
      `loc:p${(id % COUNT) + 1}@localhost/hh.1"><geoloc><lat>52.37</lat><lon>4.9</lon><accuracy>5</accuracy><speed>1</speed>` +
        '<mode>auto</mode><source>gps</source><timestamp>2027-01-01T12:00:00.000Z</timestamp></geoloc>',
    ),
  user: (id) => profile(`user:${PERSON}`, 'user', { jid: PERSON, alias: `Bob ${id}` }),
  group: (id) => profile(`group:${GROUP}`, 'group', { jid: GROUP, name: `Team ${id}` }),
  // Odd numbers make a member and even ones a manager, so two pushes in a row never say the same.
  member: (id) =>
    frame(
      `dept:${getState().defaultDept}:users`,
      `xmpp:${PERSON}"><affil><name>Bob</name><affiliation>${id % 2 ? 'member' : 'manager'}</affiliation></affil>`,
    ),
};
/**
 * The numbers give these kinds new ids or other people, so a burst spreads over many entries. The
 * remaining kinds write to the same person or group each time.
 */
const IN_BURSTS = ['message', 'file', 'drawing', 'position'];

/** All selectors of the state. No screen reads as many, so the figures are worse than what a phone feels. */
const { getFiles, setByJid, setByNodeId, ...ofState } = selectors;
const readAll = () => Object.values<(state: State) => unknown>(ofState).forEach((select) => select(getState()));

/** From the texts that the socket brings into the store of a large organisation. */
export const pushes: Measurement = (answers) => {
  // Counts on through all bursts and runs, so that no text is written twice.
  let last = 1_000_000;
  const fill = () => {
    startAnew(answers);
    readAll();
  };
  const read = (text: string) => new DOMParser().parseFromString(text);
  // The delivery is called once, after the last text has been handled, so a burst of 1,000 asks
  // for it as often as a single push does.
  const receive = (frames: string[]) => {
    for (const text of frames) handleFrame(read(text), 'localhost', 0);
    deliverPushes();
  };
  configureListeners();

  const bursts = IN_BURSTS.map((kind): Figure => {
    const burst = () => {
      fill();
      return Array.from({ length: COUNT }, () => KINDS[kind](++last));
    };
    // The same kind of burst, only parsed. It sets the limit by the speed of the machine: 100 ms
    // of parsing allow 300 ms for the whole way.
    const parsing = median(repeat(() => time((frames) => frames.forEach(read), burst)));
    return {
      name: `1,000 pushed ${kind}s, read and stored`,
      ms: median(repeat(() => time(receive, burst))),
      limit: 3 * parsing,
      basis: '3 × parsing them',
    };
  });

  // Sets the scene for the single pushes, off the clock: a store without the last burst, an active
  // group, a filter and a thousand positions.
  fill();
  dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: GROUP });
  dispatch({ type: 'UPDATE_GROUP_FILTERS', workspace: GROUP, groups: [GROUP] });
  receive(Array.from({ length: COUNT }, () => KINDS.position(++last)));
  const show = (text: string) => {
    receive([text]);
    readAll();
  };
  const single = Object.entries(KINDS).map(([kind, write]): Figure => {
    // Of 99 sorted times the median is the 50th, so a pause in a few runs does not move it.
    const ms = median(repeat(() => time(show, () => write(++last)), 99));
    return { name: `One pushed ${kind}, stored and read by every selector`, ms, limit: 5 };
  });
  return [...bursts, ...single];
};
