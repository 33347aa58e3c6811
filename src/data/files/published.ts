import type { RequestError } from '../../net/request';
import { state } from '../../store/access';
import { requestItems } from '../sets/itemQuery';
import { setByJid } from '../sets/selectors';
import type { PublishRecord } from './requests';
import type { ObjectRecord } from './types';

const search = async ({ setJid, containerType, parentNode, uri }: PublishRecord) => {
  const { archiveNodeId, rootNodeId } = setByJid(state(), setJid) ?? {};
  const folder = Number(parentNode) || (containerType === 'archive' ? archiveNodeId : rootNodeId);
  const term = `files(nodeId=${folder},recursive)`;
  const listed: unknown = (await requestItems({ [setJid]: { [term]: 1 } })).query?.[setJid]?.[term];
  return Array.isArray(listed) ? (listed as ObjectRecord[]).find((object) => object.uri === uri) : undefined;
};

/** An uploaded file whose publication got no answer, if the server has published it all the same: it keeps the file's address. */
export const findPublished = async (object: PublishRecord) => {
  if (!object.uri) return undefined;
  return search(object).catch((error: RequestError) => {
    if (error.reason === 'network') throw error;
    // Who may not look into a container may still put something there.
    return undefined;
  });
};
