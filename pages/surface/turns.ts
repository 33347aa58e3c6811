import { given } from './app';

/** A browser has six connections to one server. The app needs some of them for itself, also while the map waits in vain. */
const AT_ONCE = 4;
/** Who asks, the most urgent first, and for how much at a time. */
const LINES = { ground: AT_ONCE, above: 2, features: 2, retry: 1, renewal: 1, download: AT_ONCE };

export type Asker = {
  line: keyof typeof LINES;
  /** Has left the last question without an answer: until one comes, it is asked one at a time. */
  isSilent?: boolean;
};
type Turn = { asker: Asker; begin: () => void };

const waiting = new Set<Turn>();
const running = new Set<Turn>();

const mayBegin = ({ asker }: Turn) => {
  const others = [...running].map((turn) => turn.asker);
  const isFree = others.length < AT_ONCE && others.filter(({ line }) => line === asker.line).length < LINES[asker.line];
  return isFree && !(asker.isSilent && others.includes(asker));
};

const goOn = () => {
  for (const line of Object.keys(LINES)) {
    for (const turn of waiting) {
      if (turn.asker.line !== line || !mayBegin(turn)) continue;
      waiting.delete(turn);
      running.add(turn);
      turn.begin();
    }
  }
};

/** What lies outside has connections of its own. */
export const isOwnServer = (address: string) => address.startsWith(`${given.proxyOrigin}/`);

/** Asks the organisation's own server for a part of the map when its turn has come, and any other at once. */
export const inTurn = async <Answer>(address: string, asker: Asker, ask: () => Promise<Answer>, signal?: AbortSignal) => {
  if (signal?.aborted || !isOwnServer(address)) return ask();
  const turn: Turn = { asker, begin: () => {} };
  const begun = new Promise<void>((begin) => (turn.begin = begin));
  waiting.add(turn);
  // What is given up needs no turn to end.
  signal?.addEventListener('abort', turn.begin);
  goOn();
  await begun;
  signal?.removeEventListener('abort', turn.begin);
  waiting.delete(turn);
  try {
    return await ask();
  } finally {
    running.delete(turn);
    goOn();
  }
};
