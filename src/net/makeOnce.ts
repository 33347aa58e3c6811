import { noop } from '../core/utils';
import { isRefusal } from './request';

/**
 * For what must not be there twice, since people press again after a failure. Whenever an answer may have been lost, it is looked for
 * before it is made anew.
 */
export const makeOnce = <T>(make: () => Promise<T>, find: () => Promise<T | undefined>) => {
  let isUnsure = false;
  let made: T | undefined;
  return async (): Promise<T> => {
    if (isUnsure) made ??= await find();
    if (made !== undefined) return made;
    try {
      made = await make();
    } catch (error) {
      if (isRefusal(error)) throw error;
      isUnsure = true;
      made = (await find().catch(noop)) as T | undefined;
      if (made === undefined) throw error;
    }
    return made;
  };
};
