import { noop } from '../core/utils';
import { isRefusal } from './request';

/**
 * For what must not be there twice, since people press again after a failure. Whenever an answer may have been lost, it is looked for
 * before it is made anew.
 */
export const makeOnce = <T>(make: () => Promise<T>, find: () => Promise<T | undefined>) => {
  let isUnsure = false;
  return async (): Promise<T> => {
    const made = isUnsure ? await find() : undefined;
    if (made !== undefined) return made;
    try {
      return await make();
    } catch (error) {
      if (isRefusal(error)) throw error;
      isUnsure = true;
      const found = await find().catch(noop);
      if (found === undefined) throw error;
      return found as T;
    }
  };
};
