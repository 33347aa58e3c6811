import { formatDate, formatFileStamp, readDate } from '../../core/dates';
import { flashMessage } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { ApiEndpoints } from '../../net/endpoints';
import { withQuery } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { Files } from '../../platform/files';
import { UtilsModule } from '../../platform/utils';
import type { Thunk } from '../../store/access';
import { sanitizeFilename } from '../files/fileNames';
import { caches, documents } from '../files/folders';
import { exportFeatureLayer, startBulkExport } from '../files/requests';
import type { NodeId } from '../files/types';
import { notice } from '../view/notice';
import { ServiceRegistry } from '../services';
import { PollTask } from '../tasks/pollTask';
import { AbortableError, download } from './download';
import { DownloadActions, DownloadState } from './downloadService';
import { failureText } from './failure';

const { ERROR, IN_PROGRESS, PROCESSING, COMPLETED } = DownloadState;

/** The object at one of its places. */
type Exported = { nodeId: NodeId; name: string };
type Dated = Exported & { jid: string; modified?: string | null };

type Plan = {
  /** What the new file is to be called. */
  name: string;
  type: string;
  /** Some sources are made by the server first. */
  findUrl: () => string | Promise<string>;
  /** The stored file itself stays on the device; everything else may have changed by the next time. */
  isStored?: boolean;
};

/** Saves something of the server where the user wants it. How it goes is seen in the list of transfers. */
const exportFile =
  ({ nodeId }: Exported, plan: Plan): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const id = String(nodeId);
    const target = await UtilsModule.createFile(plan.name, plan.type).catch(() => undefined);
    // The list may still show how the last transfer of this file has ended.
    if (!target) return void dispatch(notice(i18n.t('common:err:failedToSave')));
    const { uri, filename } = target;
    try {
      dispatch(DownloadActions.add(id, { id, progress: 0, state: PROCESSING, name: filename }));
      const url = await plan.findUrl();
      // Nothing begins any more once the log-in is over.
      getState();
      const path = `${plan.isStored ? documents() : caches()}/${id}/${sanitizeFilename(filename)}`;
      if (!plan.isStored) await Files.delete(path);

      const onProgress = (received: number, total: number) => {
        dispatch(DownloadActions.update(id, { state: IN_PROGRESS, progress: Math.floor((received * 100) / total) }));
      };
      const save = async () => {
        dispatch(DownloadActions.update(id, { state: IN_PROGRESS, progress: 100 }));
        try {
          await Files.copy(path, uri);
        } catch (error) {
          await Files.delete(path);
          throw error;
        }
        if (!plan.isStored) await Files.delete(path);
      };
      const transfer = download(url, { path, onProgress, onComplete: save });
      ServiceRegistry.Download.add(id, transfer);
      await transfer;
      dispatch(DownloadActions.update(id, { state: COMPLETED }));
    } catch (error) {
      if (error instanceof AbortableError) {
        dispatch(DownloadActions.delete(id));
        return;
      }
      dispatch(DownloadActions.update(id, { progress: 100, state: ERROR }));
      flashMessage(failureText(error));
    }
  };

const withoutEnding = (name: string) => name.replace(/\.[^.]*$/, '');
const pictureName = ({ modified, name }: Dated, ending: string) => `${formatDate(readDate(modified))}_${withoutEnding(name)}${ending}`;
const documentName = ({ modified, name }: Dated) => formatFileStamp(readDate(modified)) + name;

const pictureType = (uri: string) => `image/${/\.(png|gif)$/i.exec(uri)?.[1].toLowerCase() ?? 'jpeg'}`;

/** A picture as it was before anybody drew on it. A server that offers them gives the best one that it has. */
export const exportBaseImage =
  (object: Dated & { uri?: string | null }, useBaseImageService: boolean): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const stored = ApiEndpoints.OBJECT_PREFIX + (getState().whiteboards[object.jid]?.imageUrl ?? object.uri);
    const path = useBaseImageService ? ApiEndpoints.OBJECT_GET_BASE_IMAGE + object.jid : stored;
    const name = pictureName(object, useBaseImageService ? '_Base' : '');
    await dispatch(exportFile(object, { name, type: pictureType(path), findUrl: () => buildEndpoint(path) }));
  };

export const exportImageWithAnnotations = (object: Dated) =>
  exportFile(object, {
    name: pictureName(object, '_Annot'),
    type: 'image/jpeg',
    findUrl: () => buildEndpoint(ApiEndpoints.OBJECT_FLATTEN + object.jid),
  });

export const exportSitrep = (object: Dated) =>
  exportFile(object, {
    name: documentName(object),
    type: 'application/pdf',
    findUrl: () => withQuery(buildEndpoint(ApiEndpoints.OBJECT_SNAPSHOT), { save: 1, data: JSON.stringify({ jid: object.jid }) }),
  });

export const exportRawFile = (object: Exported & { uri?: string | null; type?: string }) =>
  exportFile(object, {
    name: object.name,
    type: object.type || '*/*',
    findUrl: () => buildEndpoint(ApiEndpoints.OBJECT_PREFIX + object.uri),
    isStored: true,
  });

export const exportKmzFeatureLayer = (object: Dated) =>
  exportFile(object, {
    name: documentName(object).replace(/\.kml$/i, ''),
    type: 'application/vnd.google-earth.kmz',
    findUrl: async () => buildEndpoint((await exportFeatureLayer(object.jid)).url),
  });

/** Waits until the server has packed a folder. */
const pack = async (nodeId: NodeId): Promise<{ url: string }> => {
  const task = new PollTask<{ url: string }>(await startBulkExport([nodeId]));
  ServiceRegistry.MainSerial.execute(task);
  return task.completion();
};

export const exportZip = (object: Exported) =>
  exportFile(object, { name: object.name, type: 'application/zip', findUrl: async () => buildEndpoint((await pack(object.nodeId)).url) });
