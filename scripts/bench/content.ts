/*
 * Measures how long the store takes for 1,000 new messages and 1,000 new files when it already
 * holds a large organisation. `compare` first times the parsing of such records' frames, then the
 * storing, at once and in bursts of 500. The whole may take twice as long as the parsing, which
 * makes that limit go with the speed of the machine; the longest single change has a fixed limit
 * of 50 ms.
 */
import { chunk, escape } from 'lodash';
import { notifyMessages } from '../../src/data/chat/actions';
import type { MessageRecord } from '../../src/data/chat/message';
import { updateObjects } from '../../src/data/files/objects';
import type { ObjectRecord } from '../../src/data/files/types';
import { indexedObjects } from '../../src/data/files/selectors';
import { AppStore } from '../../src/root/store';
import { DOMParser } from '../../src/core/xml';
import { median, repeat, time, type Figure, type Measurement } from './measure';
import { startAnew } from './organisation';

const COUNT = 1000;
/** So many frames are read in the moment for which pushes are gathered. */
const BURST = 500;
const GROUP = 'r7@group.localhost';
const SENDER = 'p7@localhost/hh.1';
const NOW = '2027-01-01T12:00:00Z';

const { dispatch, getState } = AppStore;
const thousand = <T>(make: () => T) => Array.from({ length: COUNT }, make);

/**
 * Counts on through all runs and both kinds, so no record made here replaces an earlier one.
 */
let lastId = 1_000_000;
const createMessage = (): MessageRecord => {
  const id = String(++lastId);
  return {
    id,
    type: 'text',
    to: GROUP,
    toAlias: 'Alpha Team',
    from: SENDER,
    fromAlias: 'Bob',
    body: `Hydrant ${id} works.`,
    delay: NOW,
  };
};
const createFile = (): ObjectRecord => {
  const nodeId = ++lastId;
  // Needs the group in the store: before the first fill there is no root node to hang the file on.
  const root = getState().groups[GROUP].rootNodeId!;
  const nodes = [{ nodeId, parentNodeId: root, owner: GROUP, tree_path: [nodeId, root] }];
  const author = { creator: SENDER, created: NOW, modified_by: SENDER, modified: NOW };
  return { jid: `${nodeId}@object.localhost`, type: 'image/jpeg', name: `Roof ${nodeId}.jpg`, uri: `f/${nodeId}.jpg`, ...author, nodes };
};

/** As the server pushes them: one in each frame. */
const frame = (node: string, id: string, content: string) =>
  '<message xmlns="jabber:client"><event xmlns="http://jabber.org/protocol/pubsub#event">' +
  `<items node="group:${GROUP}:${node}"><item id="${id}">${content}</item></items></event></message>`;

const messageFrame = ({ id, to, toAlias, from, fromAlias, body, delay }: MessageRecord) => {
  const attributes = `id="${id}" type="group" to="${to}" to_alias="${toAlias}" from="${to}/${from}" from_alias="${fromAlias}"`;
  return frame('chat', id, `<message ${attributes}><body>${body}</body><delay xmlns="urn:xmpp:delay" stamp="${delay}"/></message>`);
};
const fileFrame = ({ jid, nodes, ...fields }: ObjectRecord) => {
  // Each remaining field becomes an element of its own, with the nodes as JSON inside one.
  // Escaping keeps quotes and angle brackets in a text from breaking the frame.
  const texts = Object.entries({ ...fields, nodes: JSON.stringify(nodes) }).map(
    ([name, text]) => `<${name}>${escape(String(text))}</${name}>`,
  );
  return frame('objects?type=share', jid, `<object xmlns="ostrevan" id="${jid}" protected="False">${texts.join('')}</object>`);
};

const storeMessages = (messages: MessageRecord[]) => dispatch(notifyMessages(messages));
const storeFiles = (files: ObjectRecord[]) => {
  dispatch(updateObjects(Object.fromEntries(files.map((file) => [file.jid, file]))));
  // Every screen with files reads the index next, so building it counts too.
  indexedObjects(getState());
};

type Kind<T> = { name: string; create: () => T; toFrame: (record: T) => string; store: (records: T[]) => void };

const compare = <T>({ name, create, toFrame, store }: Kind<T>, fill: () => void): Figure[] => {
  const read = (frames: string[]) => frames.forEach((text) => new DOMParser().parseFromString(text));
  const reading = median(repeat(() => time(read, () => thousand(create).map(toFrame))));
  const basis = '2 × parsing their frames';
  const inBursts = (size: number): Figure[] => {
    // Each run begins with a freshly filled store, so that the records of the run before do not
    // slow it down. All records are made before the first burst is stored.
    const runs = repeat(() => {
      fill();
      return chunk(thousand(create), size).map((burst) => time(store, () => burst));
    });
    // Bursts of 30 and 50 ms give a whole of 80 and a longest of 50. The two medians are taken
    // separately and may come from different runs.
    const whole = median(runs.map((times) => times.reduce((sum, ms) => sum + ms)));
    const longest = median(runs.map((times) => Math.max(...times)));
    const how = size === COUNT ? 'at once' : `in bursts of ${size}`;
    return [
      { name: `1,000 ${name} ${how}`, ms: whole, limit: 2 * reading, basis },
      { name: `The longest change of these`, ms: longest, limit: 50 },
    ];
  };
  // 1,000 at once is a single burst, so there the whole and the longest change are the same time.
  return [COUNT, BURST].flatMap(inBursts);
};

/** Messages and files that come into the store of a large organisation. */
export const content: Measurement = (answers) => {
  const fill = () => {
    startAnew(answers);
    indexedObjects(getState());
  };
  // `compare` creates files for their frames before it fills the store itself, and `createFile`
  // reads the group from there.
  fill();
  return [
    ...compare({ name: 'messages', create: createMessage, toFrame: messageFrame, store: storeMessages }, fill),
    ...compare({ name: 'files', create: createFile, toFrame: fileFrame, store: storeFiles }, fill),
  ];
};
