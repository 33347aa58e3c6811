import chunk from 'lodash/chunk';
import { createBurstLoader } from '../../net/burst';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, get } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { dispatch, state, type Thunk } from '../../store/access';
import { checkedObjects } from './checkedObject';
import { updateObjects } from './objects';
import { askForFiles } from './questions';

export const objectsInfo = async (jids: string[]) => {
  const query = jids.map((jid) => `object_jid=${encodeURIComponent(jid)}`).join('&');
  const path = ApiEndpoints.OBJECTS_INFO + (query && `?${query}`);
  const { body } = await fetchWrapper<{ result?: unknown } | null>(buildEndpoint(path), get({ headers: { Accept: '*/*' } }));
  return checkedObjects(body?.result);
};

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

const load = createBurstLoader((jids) => dispatch(storeInfo(jids)), isMissing, 1000);

/** Brings objects into the store that it lacks, those of a burst of calls with one request. */
export const syncObjects =
  (jids: string[]): Thunk =>
  () =>
    load(jids);
