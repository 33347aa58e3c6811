/*
 * Decides in which forms an object can be downloaded and starts the export. downloadOf finds the
 * entry for the row's type, which yields either a thunk to dispatch at once or a list of choices
 * for a select modal. isDownloadable must be asked before startDownload.
 */
import {
  BOOKMARK,
  FeatureLayerType,
  FEATURE_LAYER,
  FOLDER,
  forKinds,
  QM_GMS,
  QM_RAPID_SOS,
  QM_SITREP,
  QM_TEAM_LIST,
  QM_TRANSCRIPT,
  QM_WEBCAM,
  QM_WHITEBOARD,
} from '../data/files/objectTypes';
import { DownloadState } from '../data/transfers/downloadService';
import {
  exportBaseImage,
  exportImageWithAnnotations,
  exportKmzFeatureLayer,
  exportRawFile,
  exportSitrep,
  exportZip,
} from '../data/transfers/exports';
import { action, andClose } from '../data/view/menu';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { dispatch, state, type Thunk } from '../store/access';
import type { Row } from './folder';

/**
 * The work is a function so that the export thunk is made only when its option is chosen.
 */
type Choice = [label: string, work: () => Thunk<Promise<void>>];

const original = (file: Row): Choice => ['common:actions:downloadOriginal', () => exportRawFile(file)];
const asKmz = (file: Row): Choice => ['common:actions:downloadAsKmz', () => exportKmzFeatureLayer(file)];

const layerChoices = (file: Row) => {
  // KML offers the original and a KMZ, ANNOTATIONS only the KMZ; any other source, or none, only
  // the original.
  const source = file.featureslayerobject_data?.geojson_data_source;
  if (source === FeatureLayerType.KML) return [original(file), asKmz(file)];
  return source === FeatureLayerType.ANNOTATIONS ? [asKmz(file)] : [original(file)];
};

type Download = (file: Row) => Choice[] | Thunk<Promise<void>>;

/** Some kinds can be had in several forms, and behind others there is no file. */
const DOWNLOADS = forKinds<Download | undefined>({
  [QM_WHITEBOARD]: (file) => [
    ['common:contextMenus:baseImage', () => exportBaseImage(file, !!state().capabilities.Whiteboards?.BaseImageAPI)],
    ['common:contextMenus:withAnnotations', () => exportImageWithAnnotations(file)],
  ],
  [FEATURE_LAYER]: layerChoices,
  [QM_SITREP]: exportSitrep,
  [FOLDER]: exportZip,
  [QM_TRANSCRIPT]: exportRawFile,
  [QM_RAPID_SOS]: undefined,
  [QM_TEAM_LIST]: undefined,
  [BOOKMARK]: undefined,
  [QM_WEBCAM]: undefined,
  [QM_GMS]: undefined,
});
/**
 * A type missing from the table is exported raw, while one entered as undefined has no download.
 * Joining the two with ?? would offer raw files for bookmarks.
 */
const downloadOf = ({ type }: Row) => (DOWNLOADS.has(type) ? DOWNLOADS.get(type) : exportRawFile);
export const isDownloadable = (file: Row) => !!downloadOf(file);

/** What has failed can be tried again at once. */
const ENDED = new Set<number | undefined>([undefined, DownloadState.COMPLETED, DownloadState.ERROR]);
/**
 * Reads the store once and does not subscribe; a file without an entry is not downloading.
 */
export const isDownloading = ({ nodeId }: Row) => !ENDED.has(state().downloads.details[nodeId]?.state);

export const startDownload = (file: Row) => {
  // Throws for a type without a download, such as a bookmark.
  const choices = downloadOf(file)!(file);
  if (!Array.isArray(choices)) {
    void dispatch(choices);
    return true;
  }
  const options = choices.map(([label, work]) =>
    action(
      i18n.t(label),
      '',
      andClose(() => dispatch(work())),
    ),
  );
  dispatch(showModal({ type: 'select', label: i18n.t('common:actions:download'), options }));
  // False tells that a choice is still open; true above, that the export has been dispatched.
  return false;
};
