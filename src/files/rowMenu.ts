/*
 * Builds the menu of actions for one file or folder. The rights, kind and container are gathered
 * once as facts, and a fixed table of entries is filtered by them and turned into the options of a
 * select dialog. Choosing an option runs its entry with the file and the place it was opened from;
 * that either dispatches work, opens another window through onOpen or shows a further dialog. The
 * boolean handed back decides whether the menu closes, so helpers that lead to another dialog
 * return false.
 */
import { ACTION } from '../data/files/actionRules';
import { getFileName } from '../data/files/fileNames';
import { objectDelete, objectMeta, objectRestore } from '../data/files/objects';
import {
  BOOKMARK,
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
import { importFeatureLayer, isImportable } from '../data/drawings/importMessages';
import { objectClearance, objectDuplicate, objectUnshare } from '../data/files/requests';
import { isSharedIn } from '../data/files/sharing';
import { holds } from '../data/rights/mayDo';
import { attempt } from '../data/transfers/failure';
import { action, andClose, confirmFirst } from '../data/view/menu';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { CommonIcons } from '../icons/common';
import { FileIcons } from '../icons/files';
import { MapToolIcons } from '../icons/mapTools';
import { dispatch, state, type Thunk } from '../store/access';
import { applyTo, chooseSet, type ApplyHost } from '../ui/applyTeamList';
import { isOnline } from '../ui/isOnline';
import { hasModal } from '../ui/modalRegistry';
import { isDownloadable, isDownloading, startDownload } from './downloads';
import type { OpenFolder, Row } from './folder';
import type { Open, Opened } from './FolderWindow';
import { showProperties } from './properties';
import { rename } from './renaming';
import { canBringAnywhere } from './targets';
import { rootsFor } from './moving';

const { t } = i18n;
const RED = '#ff0000';

/**
 * Starts the work without waiting for it and lets the menu close at once. The outcome is lost
 * here, so work whose failure should be told has to be wrapped in attempt first.
 */
const run = (work: Thunk<unknown>) => {
  void dispatch(work);
  return true;
};

/** Some work makes sense only at once. */
const openOnline = (open: Open, opened: Opened) => {
  // Offline nothing is opened, yet the result is still true, so the menu closes either way.
  if (isOnline()) open(opened);
  return true;
};

/**
 * The set is chosen in a later step, so the dispatch sits in a callback and the menu is told not
 * to close.
 */
const applyTeamList = ({ jid, name }: Row, { host }: Place) => {
  chooseSet(name, (set) => dispatch(applyTo(set, { jid, name }, host)));
  return false;
};

/**
 * One flag both words the question and reaches objectDelete, so what the user confirms matches
 * what is carried out.
 */
const remove = ({ jid, name }: Row, isFinal: boolean) =>
  confirmFirst(t(isFinal ? 'groupManager:permanentlyDelete' : 'groupManager:deleteObj', { object: name }), () =>
    dispatch(objectDelete([jid], isFinal)),
  );

/**
 * A missing user record or level counts as 0, which also hides the clearance entry.
 */
const myClearance = () => Number(state().users[state().me]?.clearance_level ?? 0);

/**
 * A file without a required level is treated as level 0, so that option is the one marked.
 */
const chooseClearance = ({ jid, min_required_clearance_level: current = 0 }: Row) => {
  // One option per level from 0 up to my own, hence the + 1: with level 3 the choices are 0, 1, 2
  // and 3. Nobody is offered a level above their own, and a file that already lies above it has no
  // option marked.
  const options = Array.from({ length: myClearance() + 1 }, (_, level) => ({
    text: String(level),
    value: level,
    selected: level === current,
    onSelect: () => run(attempt(() => objectClearance(jid, level))),
  }));
  dispatch(showModal({ type: 'select', label: t('common:labels:clearanceLevel'), value: current, options }));
  return false;
};

const isPlaced = ({ latitude, longitude }: Row) => !!latitude && !!longitude;

type Offer = 'geotag' | 'edit' | 'apply' | 'import';
/** What only some kinds offer. */
const OFFERS = forKinds<readonly Offer[]>({
  [FOLDER]: [],
  [QM_RAPID_SOS]: [],
  [BOOKMARK]: ['geotag', 'edit'],
  [QM_TEAM_LIST]: ['geotag', 'apply'],
  [FEATURE_LAYER]: ['geotag', 'import'],
  [QM_WHITEBOARD]: ['geotag'],
  [QM_SITREP]: ['geotag'],
  [QM_GMS]: ['geotag'],
  [QM_WEBCAM]: ['geotag'],
  [QM_TRANSCRIPT]: ['geotag'],
});
/**
 * A kind missing from the table still offers a geotag. An empty list, as folders have, offers
 * nothing, because ?? falls back for a missing value and not for an empty array.
 */
const has = (offer: Offer, { type }: Row) => (OFFERS.get(type) ?? ['geotag']).includes(offer);
const canGeotag = (file: Row) => has('geotag', file) && !file.protected;

/** Where a file belongs on the map, and whether the map shows it there. */
const chooseGeotag = (file: Row, { onOpen }: Place) => {
  // Read when the dialog opens: the label, the icon and the value sent are all derived from this
  // one reading and so agree with each other.
  const { jid, mappable } = file;
  const setPlace = andClose(() => onOpen({ window: 'place', file }));
  const show = () => run(objectMeta(jid, { mappable: !mappable }));
  const [label, icon] = mappable
    ? ['common:actions:hideOnMap', MapToolIcons.hideOnMapIcon()]
    : ['common:actions:showOnMap', MapToolIcons.showOnMapIcon()];
  // Either option can turn into false and is filtered out below. The menu entry that leads here
  // asks for the same two conditions joined by "or", so at least one option is left.
  const options = [
    hasModal('CoordinateModal') && action(t('common:actions:setFileLocation'), MapToolIcons.locationMarkerIcon(), setPlace),
    isPlaced(file) && action(t(label), icon, show),
  ];
  dispatch(showModal({ type: 'select', label: t('mobile:geotagOpts'), options: options.filter((option) => !!option) }));
  return false;
};

/**
 * Worked out once for each opening of the menu and shared by the isShown checks, which therefore
 * judge the same moment.
 */
type Facts = {
  file: Row;
  may: (right: string) => boolean;
  isFolder: boolean;
  /** Of the container in which it lies. */
  mayFill: boolean;
};
/** The folder that is open, and what its screen does. */
type Place = Pick<OpenFolder, 'container' | 'inRecycleBin' | 'set'> & { onOpen: Open; host: ApplyHost };
/**
 * One line of the menu. Label and icon are a key and a function rather than finished values, so
 * text and drawing are made when the menu opens.
 */
type Entry = {
  label: string;
  icon?: () => string;
  /** It is for what has been deleted, or for both; the others are for what has not. */
  bin?: true | 'too';
  /**
   * Decides about presence; isDisabled in contrast leaves the entry in the menu but out of use.
   */
  isShown: (facts: Facts, place: Place) => boolean;
  isDisabled?: (file: Row) => boolean;
  /** True closes the menu. */
  run: (file: Row, place: Place) => boolean;
};

/**
 * The order here is the order in the menu. An entry without bin is left out inside the recycle
 * bin, so a new action meant for deleted files has to say so.
 */
const ENTRIES: Entry[] = [
  {
    label: 'common:actions:delete',
    icon: () => CommonIcons.cancelIcon(RED),
    isShown: ({ may }) => may('delete_object'),
    run: (file) => remove(file, false),
  },
  {
    label: 'common:actions:edit',
    icon: () => FileIcons.edit(),
    isShown: ({ file, may }) => has('edit', file) && may('change_object'),
    run: (file, { onOpen }) => {
      onOpen({ window: 'link', file });
      return true;
    },
  },
  {
    label: 'common:actions:permanentlyDelete',
    icon: () => CommonIcons.cancelIcon(RED),
    bin: true,
    // A right of its own: someone who may delete files does not thereby get this entry in the
    // recycle bin.
    isShown: ({ may }) => may('hard_delete_object'),
    run: (file) => remove(file, true),
  },
  {
    label: 'common:actions:applyNoun',
    icon: () => CommonIcons.applyTeamListIcon(),
    isShown: ({ file }) => has('apply', file),
    run: applyTeamList,
  },
  {
    label: 'common:actions:rename',
    icon: () => CommonIcons.notesIcon(),
    isShown: ({ may }) => may('change_object'),
    run: (file) => rename(file),
  },
  {
    label: 'mobile:geotagOpts',
    icon: () => MapToolIcons.geotagIcon(),
    isShown: ({ may, file }) => may('change_object') && canGeotag(file) && (hasModal('CoordinateModal') || isPlaced(file)),
    run: chooseGeotag,
  },
  {
    label: 'common:labels:shareSettings',
    icon: () => CommonIcons.shareIcon(),
    // One possible target for either way of sharing is enough, be it my workspace or one of my
    // groups.
    isShown: ({ file }) => canBringAnywhere(file, [ACTION.SHARE_EDIT, ACTION.SHARE_READ_ONLY]),
    run: (file, { onOpen }) => openOnline(onOpen, { window: 'share', file }),
  },
  {
    label: 'common:labels:breakShare',
    icon: () => CommonIcons.unshareIcon(),
    // Its owner ends a share in the settings of the share.
    isShown: ({ file, may }) => may('break_share') && !!isSharedIn(file),
    run: ({ jid, owner }) => run(attempt(() => objectUnshare(jid, owner))),
  },
  {
    label: 'common:labels:clearanceLevel',
    icon: () => CommonIcons.clearanceIcon(),
    // With level 0 the dialog would hold the single choice 0, so the entry is not shown.
    isShown: ({ may, isFolder }) => may('change_permissions_on_object') && !isFolder && myClearance() > 0,
    run: chooseClearance,
  },
  {
    label: 'common:actions:copy',
    icon: () => FileIcons.copyIcon(),
    isShown: ({ file }) => canBringAnywhere(file, [ACTION.COPY]),
    run: (file, { onOpen }) => openOnline(onOpen, { window: 'copy', file }),
  },
  {
    label: 'common:actions:move',
    icon: () => FileIcons.moveFileIcon(),
    // Moving has its own list of roots and does not go through canBringAnywhere; with no root to
    // move to, the window would have nothing to offer.
    isShown: ({ file }) => rootsFor(file).length > 0,
    run: (file, { onOpen }) => openOnline(onOpen, { window: 'move', file }),
  },
  { label: 'common:actions:restore', bin: true, isShown: ({ may }) => may('restore_object'), run: ({ jid }) => run(objectRestore([jid])) },
  {
    label: 'common:actions:duplicate',
    icon: () => CommonIcons.duplicateIcon(),
    // A copy adds something to the container, so the right to change the file is not enough: the
    // container must accept changes too, and the server must announce the capability.
    isShown: ({ may, isFolder, mayFill }) =>
      !isFolder && may('change_object') && mayFill && !!state().capabilities.Objects?.Actions.Duplicate,
    run: ({ nodeId, name }) => run(attempt(() => objectDuplicate(nodeId), t('common:err:duplicationFailed', { name }))),
  },
  {
    label: 'common:actions:download',
    icon: () => FileIcons.downloadIcon(),
    // A running download leaves the entry visible but disabled, so it cannot be started a second
    // time from here.
    isShown: ({ file }) => isDownloadable(file),
    isDisabled: isDownloading,
    run: startDownload,
  },
  {
    label: 'common:actions:importFeatureLayer',
    icon: () => CommonIcons.uploadIcon(),
    // Never offered in the archive, whatever the kind of file.
    isShown: ({ file }, { container }) => container === 'share' && has('import', file),
    // Judged from the state at the moment the menu opens. A file without layer data passes
    // undefined on to isImportable.
    isDisabled: ({ featureslayerobject_data: source }) => !isImportable(source?.geojson_data_source, state()),
    run: (file, { set }) => run(importFeatureLayer(set, file)),
  },
  {
    label: 'common:labels:properties',
    icon: () => CommonIcons.properties(),
    bin: 'too',
    isShown: ({ isFolder }) => !isFolder,
    run: showProperties,
  },
];

/** What can be done with a file or folder, as far as my rights go. */
export const showRowMenu = (file: Row, place: Place) => {
  // Taken from the place rather than the file, since the same row gets different entries in the
  // recycle bin and outside it.
  const { container, inRecycleBin } = place;
  const facts: Facts = {
    file,
    isFolder: file.type === FOLDER,
    // The mere presence of the key grants the right, whatever value is stored under it. A file
    // without permissions has no rights at all.
    may: (right) => `objects.${right}` in (file.permissions ?? {}),
    mayFill: holds(state(), file.owner, container, 'objects.change_container'),
  };
  // Bin comes first: "too" passes everywhere, true passes when inRecycleBin is true, and a missing
  // bin becomes false and passes when it is false. Outside the bin "restore" is therefore dropped
  // before its right is looked at. Labels all receive the noun.
  const options = ENTRIES.filter(({ bin, isShown }) => (bin === 'too' || !!bin === inRecycleBin) && isShown(facts, place)).map(
    ({ label, icon, isDisabled, run: start }) => ({
      ...action(t(label, { noun: t('common:labels:teamList') }), icon?.() ?? '', () => start(file, place)),
      disabled: isDisabled?.(file),
    }),
  );
  // Without this an empty dialog would open for someone who has no rights on the file.
  if (options.length === 0) return;
  dispatch(showModal({ type: 'select', label: facts.isFolder ? t('mobile:folderOpts') : getFileName(file), options }));
};
