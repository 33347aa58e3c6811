import { sameLogin } from '../core/loginNumber';
import { pauseAfter } from '../core/numbers';
import { Events } from '../platform/events';
import { onNetwork } from '../platform/network';
import { createListeners } from '../platform/subscription';
import { isRefusal, RequestError } from './request';

/**
 * Questions about one subject. What is pushed, or changed here, while an answer is on its way is newer than the answer:
 * whoever stores it leaves those keys as the store has them.
 */
export const createQuestions = <Key = string>() => {
  /** In the order in which they were asked. */
  const open = new Set<Set<Key>>();
  return {
    /** Something newer than every answer that is still to come. */
    tell: (...keys: Key[]) => open.forEach((newer) => keys.forEach((key) => newer.add(key))),
    /** `about` names what the answer tells in full: an answer to an earlier question that comes later knows less of it. */
    ask: async <A>(request: Promise<A>, about: (answer: A) => Key[] = () => []): Promise<{ answer: A; newer: ReadonlySet<Key> }> => {
      const newer = new Set<Key>();
      open.add(newer);
      try {
        const answer = await request;
        for (const earlier of open) {
          if (earlier === newer) break;
          about(answer).forEach((key) => earlier.add(key));
        }
        return { answer, newer };
      } finally {
        open.delete(newer);
      }
    },
  };
};

/** Tells when it is worth asking again: the phone has a network, or the session a way to the server. Gives what ends that. */
export const onReturn = (retry: () => void) => {
  const network = onNetwork(retry);
  const session = Events.addListener('connected', (connected) => connected && retry());
  return () => {
    network.remove();
    Events.removeListener(session);
  };
};

const pressed = createListeners<void>();
/** Somebody does not want to wait for the end of a pause. */
export const askAgain = () => pressed.emit();

const pause = (ms: number) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      stop();
      press.remove();
      resolve();
    };
    const timer = setTimeout(end, ms);
    const stop = onReturn(end);
    const press = pressed.add(end);
  });

/** Asks until there is an answer. Fails when the server refuses, and when nobody wants to know any more. */
export const untilAnswered = async <A>(ask: () => Promise<A>, isWanted = sameLogin(), longestPause = Infinity): Promise<A> => {
  for (let tries = 1; ; tries++) {
    try {
      return await ask();
    } catch (error) {
      if (!(error instanceof RequestError) || isRefusal(error) || !isWanted()) throw error;
      await pause(Math.min(pauseAfter(tries), longestPause));
      if (!isWanted()) throw error;
    }
  }
};

let losses = 0;
Events.addListener('connected', (connected) => {
  if (!connected) losses += 1;
});

type Question = { answer?: Promise<unknown>; isCurrent: () => boolean };

/**
 * Has `load` ask for what is named and store it, until there is an answer, with one question however often the same is named meanwhile.
 * After a lost connection it is asked for anew, since the older answer may lack what was missed. Completes when all of it has been told.
 */
export const createLoader = (load: (subjects: string[]) => Promise<unknown>) => {
  const asked = new Map<string, Question>();
  const answersTo = (subjects: string[]) => Promise.all(subjects.map((subject) => asked.get(subject)?.answer));

  return async (subjects: string[]) => {
    const [isSameLogin, before] = [sameLogin(), losses];
    const question: Question = { isCurrent: () => isSameLogin() && losses === before };
    const own = subjects.filter((subject) => !asked.get(subject)?.isCurrent());
    own.forEach((subject) => asked.set(subject, question));
    const left = () => own.filter((subject) => asked.get(subject) === question);
    const ask = async () => {
      try {
        await untilAnswered(
          () => load(left()),
          () => isSameLogin() && left().length > 0,
        );
      } catch (error) {
        // A later question has taken its place, and answers this one too.
        if (!isSameLogin() || left().length > 0) throw error;
        await answersTo(own);
      } finally {
        left().forEach((subject) => asked.delete(subject));
      }
    };
    if (own.length > 0) question.answer = ask();
    await answersTo(subjects);
  };
};

/**
 * For what has changed: an answer that is still on its way may be older than that, so each call has `load` ask anew. Only the newest
 * question for a subject goes on until it is answered.
 */
export const createFollower = (load: (subjects: string[]) => Promise<unknown>) => {
  const newest = new Map<string, symbol>();
  return async (subjects: string[]) => {
    const [mine, isSameLogin] = [Symbol(), sameLogin()];
    subjects.forEach((subject) => newest.set(subject, mine));
    const left = () => subjects.filter((subject) => newest.get(subject) === mine);
    await untilAnswered(
      () => load(left()),
      () => isSameLogin() && left().length > 0,
    ).finally(() => left().forEach((subject) => newest.delete(subject)));
  };
};
