import { indexedObjects } from '../../src/app/selectors';
import { AppStore } from '../../src/app/store/store';
import { DOMParser } from '../../src/app/xml';
import { handleFrame } from '../../src/net/xmpp/frames';
import { configureListeners } from '../../src/net/xmpp/listeners';
import { deliverPushes } from '../../src/net/xmpp/pushes';
import { median, repeat, time, type Measurement } from './measure';
import { fillStore, parse } from './organisation';

const { dispatch, getState } = AppStore;
const COUNT = 1000;
const GROUP = 'g1@group.localhost';
const SENDER = 'user7@localhost/hh.1';

const frame = (node: string, item: string) =>
  `<message xmlns="jabber:client"><event><items node="${node}"><item id="${item}</item></items></event></message>`;

/** A frame of each kind; the number makes it new. */
const KINDS: Record<string, (number: number) => string> = {
  messages: (id) =>
    frame(
      `group:${GROUP}:chat`,
      `${id}"><message id="${id}" type="group" to="${GROUP}" from="${GROUP}/${SENDER}"><body>Hydrant ${id} works.</body>` +
        '<delay xmlns="urn:xmpp:delay" stamp="2027-01-01T12:00:00Z"/></message>',
    ),
  files: (id) => {
    const root = getState().groups[GROUP].rootNodeId;
    const nodes = JSON.stringify([{ nodeId: id, parentNodeId: root, owner: GROUP, tree_path: [id, root] }]);
    const fields = `<name>${id}.jpg</name><type>image/jpeg</type><uri>f/${id}.jpg</uri><modified_by>${SENDER}</modified_by>`;
    return frame(
      `group:${GROUP}:objects?type=share`,
      `o"><object id="${id}@object.localhost" protected="False">${fields}<nodes>${nodes}</nodes></object>`,
    );
  },
  drawings: (id) =>
    frame(
      `object:${getState().groups[GROUP].map}`,
      `${id}" publisher="${SENDER}"><feature xmlns="ostrevan:wb"><text value="Exit ${id}"><coordinates>4.9,52.37</coordinates>` +
        '<properties><type data_type="str">text</type><textSize data_type="int">1</textSize></properties></text></feature>',
    ),
  positions: (id) =>
    frame(
      'ostrevan:loc',
      `loc:user${id % COUNT}@localhost/hh.1"><geoloc><lat>52.37</lat><lon>4.9</lon><accuracy>5</accuracy><speed>1</speed>` +
        '<mode>auto</mode><source>gps</source><timestamp>2027-01-01T12:00:00.000Z</timestamp></geoloc>',
    ),
};

/** From the texts that the socket brings into the store of a large organisation. */
export const pushes: Measurement = (answers) => {
  let last = 1_000_000;
  const fill = () => {
    dispatch({ type: 'CLEAR_STATE' });
    fillStore(parse(answers));
    indexedObjects(getState());
  };
  const read = (text: string) => new DOMParser().parseFromString(text);
  const receive = (frames: string[]) => {
    for (const text of frames) handleFrame(read(text), 'localhost', 0);
    deliverPushes();
  };
  configureListeners();
  return Object.entries(KINDS).map(([kind, write]) => {
    const burst = () => {
      fill();
      return Array.from({ length: COUNT }, () => write(++last));
    };
    const parsing = median(repeat(() => time((frames) => frames.forEach(read), burst)));
    return {
      name: `1,000 pushed ${kind}, read and stored`,
      ms: median(repeat(() => time(receive, burst))),
      limit: 3 * parsing,
      basis: '3 × parsing them',
    };
  });
};
