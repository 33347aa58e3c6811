/*
 * Tests how Broadcast keeps one link for each watcher, with a fake in place of the browser's
 * RTCPeerConnection. A test changes roles through become, plays answers, candidates and lost lines
 * by hand, then compares what was sent and which links are open. Offers are made over several
 * promises, so they can be looked at only after settled.
 */
import { Broadcast } from './peers';
import type { Role } from './types';

/** A link without a network: the test plays what happens to it. */
class Link extends EventTarget {
  static opened: Link[] = [];
  signalingState = 'stable';
  connectionState = 'new';
  localDescription?: object;
  constructor() {
    super();
    Link.opened.push(this);
  }
  /**
   * The options themselves serve as the description, so that sent tells a first offer from a
   * restart.
   */
  createOffer = async (options: object) => options;
  async setLocalDescription(description: object) {
    this.signalingState = 'have-local-offer';
    this.localDescription = description;
  }
  async setRemoteDescription() {
    // The state changes a turn later, so a second answer in the same turn still finds
    // have-local-offer.
    await Promise.resolve();
    if (this.signalingState !== 'closed') this.signalingState = 'stable';
  }
  close = () => void (this.signalingState = 'closed');
  happen(connectionState: string) {
    this.connectionState = connectionState;
    this.dispatchEvent(new Event('connectionstatechange'));
  }
  find = (candidate: object | null) => this.dispatchEvent(Object.assign(new Event('icecandidate'), { candidate }));
}
const settled = () => new Promise(setImmediate);

const start = () => {
  Link.opened = [];
  Object.assign(globalThis, { RTCPeerConnection: Link });
  const sent: [id: string, body: object][] = [];
  const waiting = new Set<string>();
  const send = (id: string, body: object) => void sent.push([id, body]);
  const broadcast = new Broadcast(
    'me',
    null,
    {},
    {
      shouldReconnect: (id) => waiting.has(id),
      setStream: () => {},
      sendOffer: send,
      sendAnswer: send,
      sendCandidate: send,
    },
  );
  const become = async (id: string, role: Role) => {
    if (role === 'watcher') waiting.add(id);
    else waiting.delete(id);
    broadcast.onMembershipUpdate({ [id]: { id, userId: `${id}@quelm.test/hh.1`, role } });
    await settled();
  };
  return { broadcast, sent, waiting, become };
};
const OFFER = expect.objectContaining({ offerToReceiveVideo: true });
const ANSWER = { type: 'answer', sdp: '' } as const;

test('a watcher gets one offer, and another when the line drops while he still watches', async () => {
  const { sent, waiting, become } = start();
  await become('ann', 'watcher');
  // Neither this nor the next opens a link: ann has one already, and me is this device itself.
  await become('ann', 'watcher');
  await become('me', 'watcher');
  const [link] = Link.opened;
  link.find({ candidate: 'here' });
  link.find(null);
  link.happen('disconnected');
  await settled();
  expect(sent).toEqual([
    ['ann', OFFER],
    ['ann', { candidate: 'here' }],
    ['ann', { iceRestart: true }],
  ]);
  waiting.clear();
  link.happen('disconnected');
  expect(link.signalingState).toBe('closed');
  expect(Link.opened).toHaveLength(1);
});

test.each([
  ['before the right one', true],
  ['together with it', false],
])('an answer that was meant for the link before, and comes %s, costs nobody the picture', async (_, isAlone) => {
  const { broadcast, sent, become } = start();
  await become('ann', 'watcher');
  broadcast.onAnswer('ann', ANSWER);
  // Alone, the first answer has made the link stable by now; together, the link still has its
  // local offer. Either way the first has used up the offer, so the second closes the link and
  // opens another.
  if (isAlone) await settled();
  broadcast.onAnswer('ann', ANSWER);
  await settled();
  expect(Link.opened.map(({ signalingState }) => signalingState)).toEqual(['closed', 'have-local-offer']);
  expect(sent).toEqual([['ann', OFFER], ['ann', OFFER]]); // prettier-ignore
});
