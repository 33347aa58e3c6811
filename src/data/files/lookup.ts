import debounce from 'lodash/debounce';
import { sameLogin } from '../../core/loginNumber';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, get, type RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { dispatch, type Thunk } from '../../store/access';
import { updateObjects } from './objects';
import { readFiles } from './reading';
import type { ObjectRecord } from './types';

export const objectsInfo = async (jids: string[]) => {
  const query = jids.map((jid) => `object_jid=${encodeURIComponent(jid)}`).join('&');
  const path = ApiEndpoints.OBJECTS_INFO + (query && `?${query}`);
  const { body } = await fetchWrapper<{ result?: ObjectRecord[] }>(buildEndpoint(path), get({ headers: { Accept: '*/*' } }));
  return body.result ?? [];
};

let waiting = new Set<string>();
let current = sameLogin();

const fetchWaiting: Thunk<Promise<void>> = async (dispatch, getState) => {
  const known = getState().objects;
  const jids = [...waiting].filter((jid) => !known.get(jid));
  waiting = new Set();
  if (jids.length === 0) return;
  try {
    const { answer, current } = await readFiles(objectsInfo(jids));
    const found = current(answer);
    if (found.length > 0) dispatch(updateObjects(Object.fromEntries(found.map((object) => [object.jid, object]))));
  } catch (error) {
    // What the server refuses it would refuse again; a connection comes back.
    const { status } = error as RequestError;
    if (!status || status >= 500) dispatch(syncObjects(jids));
  }
};

const fetchSoon = debounce(() => void (current() && dispatch(fetchWaiting)), 1000, { leading: true, trailing: true });

/** Brings objects into the store that it lacks, those of a burst of calls with one request. */
export const syncObjects =
  (jids: string[]): Thunk =>
  () => {
    if (!current()) {
      waiting = new Set();
      current = sameLogin();
    }
    jids.forEach((jid) => waiting.add(jid));
    fetchSoon();
  };
