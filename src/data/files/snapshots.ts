import { i18n } from '../../i18n';
import { RequestError } from '../../net/request';
import type { SetRecord } from '../sets/types';
import type { ObjectIndex } from './objectIndex';
import { QM_FOLDER } from './objectTypes';
import { publishObject } from './requests';
import type { NodeId } from './types';

/** The folder for pictures of the map; it is made when there is none under its name in the present language. */
export const getSnapshotNodeId = async ({ jid, rootNodeId }: SetRecord, places: ObjectIndex['nodeId']): Promise<NodeId> => {
  const name = i18n.t('common:labels:snapshots');
  const folders = places.values().filter(({ owner, type, name: given, shared_by_info: { object_owner: lender = jid } = {} }) => {
    return owner === jid && type === QM_FOLDER && given === name && lender === jid;
  });
  const [known] = folders.map(({ nodeId }) => Number(nodeId)).sort((a, b) => a - b);
  if (known) return known;
  const { result } = await publishObject({ type: QM_FOLDER, name, setJid: jid, containerType: 'share', parentNode: rootNodeId });
  const [node] = result?.[0]?.split('@') ?? [];
  if (!node) throw new RequestError('The server did not name the new folder');
  return node;
};
