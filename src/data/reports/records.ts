import { uuid } from '../../core/utils';
import { QM_SITREP } from '../files/objectTypes';
import { indexedObjects } from '../files/selectors';
import type { NodeId } from '../files/types';
import { myPrimaryResource } from '../positions/selectors';
import type { ReportFile, Sitrep } from './slices';
import type { State } from '../../store/access';

/** What has been filled in, as both kinds of records carry it. */
type Filled = {
  data: Record<string, any>;
  latitude?: number | null;
  longitude?: number | null;
  files_added: ReportFile[];
  files_removed: ReportFile[];
  sitreptype: string;
};

const contentOf = ({ data, latitude, longitude }: Filled) => ({
  data,
  type: QM_SITREP,
  sitrep_status: data.status || '',
  meta: { mappable: latitude != null && longitude != null, longitude, latitude },
});

export const updateRecord = (jid: string, version: number | undefined, filled: Filled): Sitrep => {
  const { files_added, files_removed, sitreptype, latitude, longitude } = filled;
  return { files_added, files_removed, sitreptype, version, jid, id: jid, ...contentOf(filled), latitude, longitude };
};

type Place = { name?: string; nodeId?: NodeId; owner: string };

/** Where a report that waits stands; without the path of its folder that is a root. */
export const placeOf = (jid: string, owner: string, parentNodeId: NodeId, above: NodeId[] = [parentNodeId]) => ({
  nodes: [{ nodeId: jid, parentNodeId, tree_path: [jid, ...above], owner }],
  parentNodeId,
});

/** Until the server knows it, a report is called by a name of its own, and stands in its folder as what waits. */
export const newRecord = (state: State, { name, nodeId: parentNodeId = '', owner }: Place, filled: Filled): Sitrep => {
  const { files_added, files_removed, sitreptype, latitude, longitude } = filled;
  const jid = uuid();
  return {
    files_added,
    files_removed,
    version: 1,
    name,
    sitreptype,
    jid,
    id: jid,
    ...placeOf(jid, owner, parentNodeId, indexedObjects(state).nodeId.get(parentNodeId)?.tree_path),
    nodeId: jid,
    ...contentOf(filled),
    pending: true,
    creator: myPrimaryResource(state)?.full_jid,
    latitude,
    longitude,
  };
};
