/*
 * Lets people walk through their containers and choose a file or a folder. Picker keeps two pieces
 * of state, the chosen container and the open folder within it, and reads the contents of that
 * folder from the store. Choosing a container loads its files; pressing a folder only goes deeper
 * into what is loaded. A file is reported as soon as it is pressed, while a folder is chosen by
 * confirming the one that is open.
 */
import orderBy from 'lodash/orderBy';
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { ARCHIVE_KEY, LOAD_COMPLETED, LOAD_ERROR, LOAD_REQUESTED } from '../data/files/objectSlices';
import { fetchArchiveData } from '../data/files/objects';
import { FOLDER, QM_WHITEBOARD } from '../data/files/objectTypes';
import { indexedObjects } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { fetchGroupData } from '../data/sets/loading';
import { myGroups, setByJid } from '../data/sets/selectors';
import { showModal } from '../data/view/slices';
import { objectIcon } from '../icons/choice';
import { askAgain } from '../net/question';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { Buttons } from '../ui/Buttons';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { FlatListWithFilter } from '../ui/FlatListWithFilter';
import { ModalWindow } from '../ui/ModalWindow';
import { SelectBoxModalnput } from '../ui/SelectBoxModalnput';
import { Progress } from '../ui/Progress';
import { Spinner } from '../ui/Spinner';
import { SvgUri } from '../ui/SvgUri';
import { absMiddle, cover } from '../ui/styles';
import { useRoomBelow } from '../ui/talkButton';
import { Breadcrumb } from './Breadcrumb';
import { Empty } from './Empty';
import { FileListItem, layoutOf } from './FileListItem';
import { matches, type Row } from './folder';
import { spacesOf, type Space } from './spaces';

type Properties = {
  visible?: boolean;
  onRequestClose?: () => void;
  /** The containers in which to look; all that I can reach unless they are named. */
  rootNodes?: NodeId[];
  /** What is open at first. */
  nodeId?: NodeId;
  /** Decides alone what is listed. */
  filter?: (file: Row) => unknown;
  /**
   * Leaves only folders in the list and adds a confirm button, which takes the open folder.
   */
  foldersOnly?: boolean;
  /**
   * Leaves the QM_WHITEBOARD rows, beside the folders needed to reach them.
   */
  imagesOnly?: boolean;
  /** What cannot be chosen is dimmed. */
  selectable?: (file: Row) => boolean;
  onFileSelect?: (file: Row) => void;
  /** The root of a container has no record. */
  onFolderSelect?: (folder: Row | undefined, nodeId: NodeId) => void;
  /**
   * Lays a spinner over the whole picker while the caller is busy.
   */
  loading?: boolean;
};

/**
 * Folders are judged before the two options, because without them nothing deeper could be reached.
 * So imagesOnly still lists a FOLDER, but not a recycle bin; retracted rows are dropped whatever
 * their type.
 */
const isListed = ({ type, retracted, is_recycle_bin, is_default_map }: Row, { foldersOnly, imagesOnly }: Properties) => {
  if (retracted) return false;
  if (type === FOLDER) return !is_recycle_bin;
  return !foldersOnly && !is_default_map && (!imagesOnly || type === QM_WHITEBOARD);
};

/**
 * False sorts before true, which puts folders first, and names are compared in lower case: the
 * folder Zoo, then the files Alpha and beta.
 */
const inOrder = (rows: Row[]) => orderBy(rows, [({ type }) => type !== FOLDER, ({ name }) => name.toLowerCase()]);

const load = ({ set, isArchive }: Space) => void dispatch(isArchive ? fetchArchiveData() : fetchGroupData({ [set.jid]: set.jid }));

/** Whether the files of a container are on their way or cannot be had. An archive is asked for anew each time: what is known stays in sight. */
const useProgress = (space: Space | undefined, isEmpty: boolean) => {
  // Hooks have to run at every render, so the selector is called even without a space; the early
  // return below then ignores what it found.
  const { set, isArchive } = space ?? {};
  const progress = useSelect(({ objectsLoading }) => objectsLoading[isArchive ? set!.jid + ARCHIVE_KEY : (set?.jid ?? '')]);
  // For an archive with known content this hides a failed reload as well as a running one.
  if (!set || (isArchive && !isEmpty)) return undefined;
  if (progress === LOAD_ERROR) return 'failed';
  // A group counts as loading until it is completed, even if nothing has been recorded for it yet.
  // An archive does so only while a request is running: with no record at all, a group gives
  // loading and an archive undefined.
  return (isArchive ? progress === LOAD_REQUESTED : progress !== LOAD_COMPLETED) ? 'loading' : undefined;
};

const keyOf = ({ nodeId }: Row) => `modal_${nodeId}`;
/**
 * Stands in when the caller gives no onRequestClose, so the buttons and confirm can call it
 * without a check.
 */
const nothing = () => undefined;

const Picker = (properties: Properties) => {
  const { rootNodes, filter, foldersOnly, selectable, onFileSelect, onFolderSelect, onRequestClose = nothing, loading } = properties;
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  const groups = useSelect(myGroups);
  // Somebody may add me to a group, or take me out of one, while I look for a file.
  // eslint-disable-next-line react-hooks/exhaustive-deps
  const spaces = useMemo(() => spacesOf(state(), rootNodes), [groups]);
  // Starts from the given node, or else from the root of the first active group. It is read once,
  // so a later change of the property does not move people who are already looking around.
  const [root, setRoot] = useState(() => properties.nodeId ?? setByJid(state(), state().activeGroups[0])?.rootNodeId);
  // Ids are compared as text. If the wanted root is not among the spaces, for instance after
  // leaving its group, the first space is used; with no spaces at all this is undefined.
  const space: Space | undefined = spaces.find((one) => String(one.nodeId) === String(root)) ?? spaces[0];
  const [nodeId, open] = useState<NodeId>(space?.nodeId ?? 0);

  // Undefined at the root of a container, which has no record; confirm passes the node id along
  // for that reason.
  const node = useSelect((current) => indexedObjects(current).nodeId.get(nodeId));
  // Undefined as long as nothing is known below this node. That is what useProgress gets as
  // isEmpty, and the list treats it as no rows.
  const content = useSelect((current) => indexedObjects(current).parentNodeId.get(nodeId));
  // Callers write the filter in place, so a new function does not mean another filter.
  // eslint-disable-next-line react-hooks/exhaustive-deps
  const rows = useMemo(() => inOrder((content ?? []).filter(filter ?? ((file) => isListed(file, properties)))), [content]);

  const paddingBottom = useRoomBelow();
  const progress = useProgress(space, !content);
  const loadSpace = () => void (space && load(space));
  // Reads the latest space without being a dependency. The effect therefore loads at the start and
  // when another container is chosen, but not when the spaces are merely computed again.
  const onSpace = useEffectEvent(loadSpace);
  useEffect(() => onSpace(), [space?.nodeId]);
  // Asks for the same container again, as its node id has not changed and the effect would not run
  // by itself.
  const retry = () => {
    loadSpace();
    askAgain();
  };

  // Both have to change together: with only the root set, the list would still show a folder of
  // the previous container.
  const choose = (next: Space) => {
    setRoot(next.nodeId);
    open(next.nodeId);
    return true;
  };
  // With fewer than two containers there is nothing to choose, and the select box is disabled by
  // the same test.
  const offerSpaces = () => {
    if (spaces.length < 2) return;
    const options = spaces.map((one) => ({
      value: one.nodeId,
      text: one.name,
      icon: objectIcon(one.set),
      isChild: one.child,
      onSelect: () => choose(one),
    }));
    dispatch(showModal({ type: 'select', label: t('mobile:directory'), value: space?.nodeId, options, hasSearch: true }));
  };
  // Reports first and closes afterwards, so the caller has the folder before the window is asked
  // to go.
  const confirm = () => {
    onFolderSelect?.(node, nodeId);
    onRequestClose();
  };

  // Has no root record, so the path shows the container by its name alone.
  const folder = { node, rootNodeId: space?.nodeId ?? 0, rootName: space?.name ?? '' };
  return (
    <View style={styles.window}>
      <SelectBoxModalnput
        label={t('mobile:directory')}
        value={space?.name}
        icon={() => <SvgUri width={20} height={20} svgXmlData={objectIcon(space?.set)} />}
        disabled={spaces.length < 2}
        onPress={offerSpaces}
        theme={theme}
      />
      <View style={[styles.list, { borderColor: theme.borderColor.LIGHT }]}>
        {progress ? (
          <Progress failed={progress === 'failed'} onRetry={retry} />
        ) : (
          <FlatListWithFilter
            key={nodeId}
            data={rows}
            filterFn={matches}
            FilterHeader={<Breadcrumb folder={folder} onOpen={open} />}
            ListEmptyComponent={Empty}
            keyExtractor={keyOf}
            getItemLayout={layoutOf}
            initialNumToRender={7}
            contentContainerStyle={{ paddingBottom }}
            renderItem={({ item }) => (
              <FileListItem
                file={item}
                selectable={selectable?.(item) ?? true}
                onPress={(file) => (file.type === FOLDER ? open(file.nodeId) : onFileSelect?.(file))}
              />
            )}
          />
        )}
      </View>
      {foldersOnly ? (
        <ConfirmCancelButtons theme={theme} handleAction={confirm} handleRequestClose={onRequestClose} />
      ) : (
        <Buttons.Default title={t('common:actions:cancel')} onPress={onRequestClose} />
      )}
      {loading && (
        <View style={[cover, absMiddle]}>
          <Spinner color={QM_LIGHT_GREEN} />
        </View>
      )}
    </View>
  );
};

/** Asks for a stored file or a folder, in any container that I can reach. */
export const FilePicker = ({ visible = true, ...properties }: Properties) => {
  const { t } = useTranslation();
  return (
    <ModalWindow visible={visible} onRequestClose={properties.onRequestClose} accessibilityLabel={t('common:labels:files')}>
      <Picker {...properties} />
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  window: { flex: 1, gap: 8, padding: 10 },
  list: { flex: 1, borderWidth: 1 },
});
