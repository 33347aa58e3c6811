import chunk from 'lodash/chunk';
import { createBurstLoader } from '../../net/burst';
import { isRefusal } from '../../net/request';
import { dispatch, state, type Thunk } from '../../store/access';
import { updateObjects } from './objects';
import { askForFiles } from './questions';
import { objectsInfo } from './requests';

const isMissing = (jid: string) => !state().objects.get(jid);

/** They stand in the address, and servers refuse a long one. */
const AT_ONCE = 50;

const storeInfo =
  (jids: string[]): Thunk<Promise<void>> =>
  async (dispatch) => {
    for (const some of chunk(jids.filter(isMissing), AT_ONCE)) {
      const { answer, current } = await askForFiles(objectsInfo(some), ...some);
      const found = current(answer);
      if (found.length > 0) dispatch(updateObjects(Object.fromEntries(found.map((object) => [object.jid, object]))));
    }
  };

const awaited = new Set<string>();
/** Whether the server has still to tell of an object. One that is missing afterwards has been deleted. */
export const isAwaited = (jid: string) => awaited.has(jid);

const ask = async (jids: string[]) => {
  try {
    await dispatch(storeInfo(jids));
  } catch (error) {
    if (!isRefusal(error)) throw error;
  }
  jids.forEach((jid) => awaited.delete(jid));
};
const load = createBurstLoader(ask, isMissing, 1000);

/** Brings objects into the store that it lacks, those of a burst of calls with one request. */
export const syncObjects =
  (jids: string[]): Thunk =>
  () => {
    jids.forEach((jid) => awaited.add(jid));
    load(jids);
  };
