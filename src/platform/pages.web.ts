import type { PageNews } from './pages';
import { createSerial } from './serial';
import { createListeners, type Subscription } from './subscription';

const channel = globalThis.document && globalThis.BroadcastChannel ? new BroadcastChannel('quelmira') : undefined;
const heard = createListeners<PageNews>();
channel?.addEventListener('message', ({ data }) => heard.emit(data));

export const tellPages = (news: PageNews) => channel?.postMessage(news);
export const onPageNews = (wanted: PageNews, listener: () => void): Subscription => heard.add((news) => news === wanted && listener());

// Where one timer has begun the next, those of a hidden page ring only once a minute. What a message begins does not count as such.
export const endTimerChain = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(undefined);
  });

// The browser lets go of it when the page has gone, however that ended.
const LOCK = 'quelmira page';
const locks = channel && navigator.locks;
const held = new Promise<void>((resolve) => {
  const hold = () => new Promise(() => resolve());
  void locks?.request(LOCK, { mode: 'shared' }, hold);
});

export const hasOtherPages = async () => {
  if (!locks) return false;
  await held;
  const all = (await locks.query()).held ?? [];
  return all.filter(({ name }) => name === LOCK).length > 1;
};

const serial = createSerial();
export const inTurn = async <T>(work: () => Promise<T>): Promise<T> => (locks ? locks.request('quelmira turn', work) : serial(work));
