/*
 * Saves pictures of a map or whiteboard, to the set's files or to the device, and publishes
 * drawings as a feature layer. A picture takes a way through the page: a menu entry calls the
 * page, and the image data comes back later as the event `saveSnapshot` or `downloadSnapshot`. A
 * feature layer needs no picture and is published straight from its entry. All three run their
 * work through `begin`, which tells the user that it has started and leaves failures to `attempt`.
 */
import { toUint8Array } from 'js-base64';
import { QM_GREEN } from '../../core/colors';
import { flashMessage } from '../../core/flashMessage';
import { getDisplayName } from '../../core/jid';
import { sanitizeFilename } from '../../data/files/fileNames';
import { prepareFileForUpload } from '../../data/files/fileUtils';
import { caches } from '../../data/files/folders';
import { FEATURE_LAYER } from '../../data/files/objectTypes';
import { publishOnce } from '../../data/files/published';
import { indexedObjects } from '../../data/files/selectors';
import { getSnapshotNodeId } from '../../data/files/snapshots';
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import { attempt } from '../../data/transfers/failure';
import { queueNewFile } from '../../data/transfers/newFile';
import { action, andClose } from '../../data/view/menu';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { FileIcons } from '../../icons/files';
import { TabIcons } from '../../icons/tabs';
import { Files } from '../../platform/files';
import { UtilsModule } from '../../platform/utils';
import { dispatch, state } from '../../store/access';
import { mapView } from '../view';
import type { ToolbarModule } from './modules';
import type { Toolbar } from './toolbar';

const PNG = 'image/png';

/** Thu-17-Dec-2026-18-24-44-GMT */
const dateForName = () =>
  new Date()
    .toUTCString()
    .split(/[,.:\s]+/)
    .join('-');
/**
 * A workspace named Alpha gives `Snapshot-Alpha-Thu-17-Dec-2026-18-24-44-GMT.png`; the time is
 * UTC, not that of the device.
 */
const snapshotName = () => `Snapshot-${activeWorkspace(state())?.name || 'MyWorkspace'}-${dateForName()}.png`;

/**
 * Cuts off the head of a data URL, up to its first comma. Without a comma `indexOf` gives -1, so
 * the slice starts at 0 and the whole text is decoded.
 */
const bytesOf = (imageData: string) => toUint8Array(imageData.slice(imageData.indexOf(',') + 1)) as Uint8Array<ArrayBuffer>;

const snapshotFolder = () => getSnapshotNodeId(activeWorkspace(state())!, indexedObjects(state()).nodeId);

/**
 * Takes a function and not a promise, so the work starts only inside `attempt`. Nobody waits for
 * the result; the caller returns at once.
 */
const begin = (begun: string, failed: string, work: () => Promise<unknown>) => {
  flashMessage(i18n.t(begun));
  void dispatch(attempt(work, i18n.t(failed)));
};

/** Puts the picture among the set's files, where everybody finds it. */
const saveSnapshot = (_: Toolbar, imageData?: string) => {
  if (!imageData) return flashMessage(i18n.t('wb:failedSnapshotSave'));
  const set = activeWorkspace(state())!;
  // Named before the work starts, so the time is that of the picture's arrival and not of the end
  // of writing.
  const name = snapshotName();
  const save = async () => {
    const uri = `${caches()}/${Date.now()}.png`;
    // The bytes must be on disk before the next steps, which are given only the path.
    await Files.write(uri, bytesOf(imageData));
    const parentNode = await snapshotFolder();
    const file = { name, uri, type: PNG, size: 0 };
    await prepareFileForUpload(file);
    queueNewFile({ file, setJid: set.jid, parentNode, isTempFile: true });
  };
  begin('wb:savingSnapshot', 'wb:failedSnapshotSave', save);
};

/** Gives the picture to this device. */
const downloadSnapshot = (_: Toolbar, imageData?: string) => {
  if (!imageData) return flashMessage(i18n.t('wb:failedSnapshotDownload'));
  // The name of the workspace is part of it and goes into a path here, so it is cleaned first.
  const name = sanitizeFilename(snapshotName());
  const path = `${caches()}/${name}`;
  const save = async () => {
    // The picture is written to the cache and copied from there to the place that `createFile`
    // gives. The cached copy goes in either case, and an error still reaches `attempt`.
    try {
      await Files.write(path, bytesOf(imageData));
      const { uri } = await UtilsModule.createFile(name, PNG);
      await Files.copy(path, uri);
    } finally {
      await Files.delete(path);
    }
  };
  begin('wb:downloadingSnapshot', 'wb:failedSnapshotDownload', save);
};

/** Keeps the drawings of the map as a layer of their own. */
export const createFeatureLayer = () => {
  const set = activeWorkspace(state())!;
  // Undefined when the map has no layer.
  const { projection } = mapView(state()).layer ?? {};
  const publish = async () => {
    const parentNode = await snapshotFolder();
    const layer = { type: FEATURE_LAYER, whiteboard: set.map, format: 'annotations', projection };
    const name = `${getDisplayName(set)}-${dateForName()}`;
    // The name is handed over apart from the rest: it carries the time, so it changes between
    // presses while the description can stay the same.
    await publishOnce({ ...layer, setJid: set.jid, containerType: 'share', parentNode })(name);
  };
  begin('wb:savingSnapshot', 'wb:failedSnapshotSave', publish);
};

const entry = (text: string, icon: string, press: () => void) => action(text, icon, andClose(press));

/**
 * This only asks the page; saving begins when the picture comes back.
 */
const takeSnapshot = (toolbar: Toolbar, icon: string) => entry(i18n.t('wb:takeSnapshot'), icon, () => toolbar.call('onTakeSnapshot'));

export const downloadAsPng = (toolbar: Toolbar) =>
  entry(i18n.t('common:actions:downloadAsPng'), FileIcons.downloadIcon(), () => toolbar.call('onDownloadSnapshot'));

export const openSnapshotMenu = (toolbar: Toolbar) => {
  const createLayer = i18n.t('common:actions:createNoun', { noun: i18n.t('common:nouns:featurelayer') });
  const options = [
    takeSnapshot(toolbar, FileIcons.image()),
    state().capabilities.Objects?.FeatureData.SnapshotAnnotations && entry(createLayer, FileIcons.featureLayer(), createFeatureLayer),
  ];
  dispatch(showModal({ type: 'select', label: i18n.t('common:actions:snapshot'), options }));
};

/** What lies in an archive takes no new files. */
const isArchived = ({ host }: Toolbar) => {
  // Two archives count: one's own and that of the default department. One node of the file in
  // either is enough, and ids are compared as text, so 12 matches "12".
  const { objects, users, me, depts, defaultDept } = state();
  const archives = [users[me]?.archiveNodeId, depts[defaultDept]?.archiveNodeId].map(String);
  return !!objects.get(host().jid)?.nodes?.some(({ tree_path }) => archives.includes(String(tree_path.at(-1))));
};

export const snapshots: ToolbarModule = {
  events: { saveSnapshot, downloadSnapshot },
  options: {
    // Only whiteboards get entries from here; the menu of a map lists its own. In an archive the
    // download remains, since it adds no file to the set.
    whiteboard: (toolbar) => [
      ...(isArchived(toolbar) ? [] : [takeSnapshot(toolbar, TabIcons.cameraIcon(QM_GREEN))]),
      downloadAsPng(toolbar),
    ],
  },
};
