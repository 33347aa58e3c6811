import isEqual from 'lodash/isEqual';
import { sameLogin } from '../core/loginNumber';
import { noop } from '../core/utils';
import { isRefusal } from './request';

type Steps<Wish, Made> = {
  make: (wish: Wish) => Promise<Made>;
  /** Looks for one that has come to be since, as it was wished in one of these tries. */
  find: (tries: Wish[]) => Promise<Made | undefined>;
  /** For what can be wished otherwise the next time. */
  change?: (made: Made, wish: Wish) => Promise<unknown>;
};

/**
 * For what must not be there twice, since people press again after a failure, perhaps with a better name. Whenever an answer may have
 * been lost, it is looked for before it is made anew.
 */
export const makeOnce = <Wish, Made>({ make, find, change }: Steps<Wish, Made>) => {
  const unsure: Wish[] = [];
  let made: Made | undefined;
  /** As it is known to be. */
  let known: Wish | undefined;
  const look = async () => {
    made = await find(unsure);
    if (unsure.every((wish) => isEqual(wish, unsure[0]))) known = unsure[0];
  };
  return async (wish: Wish): Promise<Made> => {
    if (unsure.length > 0 && made === undefined) await look();
    if (made === undefined) {
      try {
        made = await make(wish);
        known = wish;
      } catch (error) {
        if (isRefusal(error)) throw error;
        unsure.push(wish);
        await look().catch(noop);
        if (made === undefined) throw error;
      }
    }
    if (!isEqual(known, wish)) await change?.(made, wish);
    known = wish;
    return made;
  };
};

const begun = new Map<string, { isWanted: () => boolean; make: (wish: any) => Promise<any> }>();

/** The same for what people choose again from a menu: `key` tells that they mean what was begun. */
export const makeOnceAs = async <Wish, Made>(key: string, wish: Wish, steps: () => Steps<Wish, Made>): Promise<Made> => {
  if (!begun.get(key)?.isWanted()) begun.set(key, { isWanted: sameLogin(), make: makeOnce(steps()) });
  const made: Made = await begun.get(key)!.make(wish);
  begun.delete(key);
  return made;
};
