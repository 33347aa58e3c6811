/*
 * Shows the folder that the route points at, for shared files and for the archive. The two tabs
 * differ only in the selector that builds the folder; FileManager then picks a screen by the type
 * of the open node, and Listing draws ordinary folders. Opening a folder changes the route, and
 * the new folder comes back through the selector. Plain files are not routed when pressed: Listing
 * keeps their jid and lays a viewer over the list. When the open node vanishes, FileManager leads
 * people to the nearest place that is still there.
 */
import { createElement, useCallback, useEffect, useEffectEvent, useState, type ComponentType } from 'react';
import { shallowEqual } from 'react-redux';
import { StyleSheet, View } from 'react-native';
import { INCIDENT_RESOURCES } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { handleViewFile } from '../data/files/actions';
import { FOLDER, isScreenNode, QM_SITREP, QM_TEAM_LIST, QM_WHITEBOARD } from '../data/files/objectTypes';
import { indexedObjects } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { loadShownData } from '../data/view/shownData';
import { i18n } from '../i18n';
import { askAgain } from '../net/question';
import { CrashReporter } from '../platform/crash';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import type { Refused } from '../ui/applyTeamList';
import { FlatListWithFilter } from '../ui/FlatListWithFilter';
import { Progress } from '../ui/Progress';
import { RefusedWindow } from '../ui/RefusedWindow';
import { screenOf } from '../ui/screens';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { TAB_FOOTER, useBelowTalk, useRoomBelow } from '../ui/talkButton';
import { useIsOpen } from '../ui/useIsOpen';
import { useIsThrownAway } from '../ui/useIsThrownAway';
import { Breadcrumb } from './Breadcrumb';
import { Empty } from './Empty';
import { FileListItem, layoutOf } from './FileListItem';
import { FileViewer } from './FileViewer';
import { FolderImages } from './FolderImages';
import { FolderWindow, type Opened } from './FolderWindow';
import { FooterTools } from './FooterTools';
import { archiveFolder, matches, shareFolder, type OpenFolder, type Row } from './folder';
import { showRowMenu } from './rowMenu';

const keyOf = ({ jid }: Row) => jid;

type Properties = { folder: OpenFolder; onOpen: (nodeId: NodeId) => void };

const Listing = ({ folder, onOpen }: Properties) => {
  const { nodeId, node, rows, set, container, resources, inRecycleBin } = folder;
  // Only the jid is kept, so no outdated copy of the row stays in this state.
  const [viewed, setViewed] = useState<string>();
  const [opened, open] = useState<Opened>();
  // It comes after a wait, and must not close what has been opened meanwhile.
  const [refused, show] = useState<Refused>();
  const isOpen = useIsOpen();
  // Keeps its identity between renders as long as onOpen does, so the memoized rows are not all
  // drawn again.
  const press = useCallback(
    (file: Row) => {
      // A row that is still pending does not react, with the exception of a QM_SITREP.
      if (file.pending && file.type !== QM_SITREP) return;
      CrashReporter.breadcrumb('Pressing file', { type: file.type, jid: file.jid });
      if (isScreenNode(file)) onOpen(file.nodeId);
      else setViewed(file.jid);
    },
    [onOpen],
  );
  // The two state setters, open and show, never change identity, which is why they are missing
  // from the dependencies. The menu also gets isOpen, as its work may end after this screen has
  // gone.
  const showOptions = useCallback(
    (file: Row) => showRowMenu(file, { container, inRecycleBin, set, onOpen: open, host: { isOpen, show } }),
    [container, inRecycleBin, set, isOpen],
  );
  const retry = () => {
    dispatch(loadShownData(folder.route));
    askAgain();
  };
  // Tells only whether the resources folder holds anything, which decides the colour behind its
  // row. Going from 3 objects to 4 gives the same answer.
  const hasResources = useSelect((state) => !!indexedObjects(state).parentNodeId.get(resources?.nodeId)?.length);
  // Height of the resources row, measured by onLayout and 0 until then. It is added to TAB_FOOTER,
  // so the room reserved grows with the row.
  const [row, setRow] = useState(0);
  const paddingBottom = useRoomBelow();
  // It stays where it is while the list scrolls.
  useBelowTalk(resources ? TAB_FOOTER + row : undefined);
  // With 0 as node id there is neither a path to show nor, further down, a footer with tools.
  const header = nodeId === 0 ? null : <Breadcrumb folder={folder} onOpen={onOpen} />;
  // A link may lead to a file: it lies over its folder.
  const linked = node && !isScreenNode(node) ? node : undefined;

  // The list is keyed by folder, so another folder starts with a fresh list. For a linked file the
  // key is its parent, the same id that the route gets when the viewer closes, so the list below
  // is kept.
  return (
    <View style={styles.screen}>
      <View style={[styles.fill, folder.isResources && styles.resources]}>
        {folder.loading || folder.hasFailed ? (
          <Progress failed={folder.hasFailed} onRetry={retry} />
        ) : (
          <>
            <FlatListWithFilter
              key={linked?.parentNodeId ?? nodeId}
              data={rows}
              filterFn={matches}
              FilterHeader={header}
              ListEmptyComponent={Empty}
              keyExtractor={keyOf}
              getItemLayout={layoutOf}
              initialNumToRender={16}
              renderItem={({ item }) => (
                <FileListItem file={item} inResources={folder.isResources} onPress={press} onOptions={showOptions} />
              )}
              contentContainerStyle={{ paddingBottom }}
            />
            {resources && (
              <View
                onLayout={({ nativeEvent }) => setRow(nativeEvent.layout.height)}
                style={hasResources ? styles.resources : styles.noResources}
              >
                <FileListItem file={resources} onPress={press} />
              </View>
            )}
          </>
        )}
      </View>
      {nodeId !== 0 && <FooterTools folder={folder} onOpen={open} />}
      {opened && <FolderWindow opened={opened} folder={folder} onClose={() => open(undefined)} />}
      {refused && <RefusedWindow refused={refused} onClose={() => show(undefined)} />}
      <FileViewer
        jid={linked?.jid ?? viewed}
        set={set}
        nodeId={linked?.parentNodeId ?? nodeId}
        container={container}
        onClose={() => (linked ? onOpen(linked.parentNodeId) : setViewed(undefined))}
      />
    </View>
  );
};

/** The folders and files of a container. */
const FileManager = ({ folder }: { folder: OpenFolder }) => {
  const { route, node, isGone, loading, rootNodeId } = folder;
  // Depends on the route alone, which keeps it stable for the callbacks in Listing.
  const open = useCallback((nodeId: NodeId) => void dispatch(setRoute(routeTo(route, [nodeId]))), [route]);
  const isThrownAway = useIsThrownAway(node?.jid);
  // Taken out as plain values so that the effect compares them by content: a new record for the
  // same node does not count as another viewing. At the root both are undefined and nothing is
  // sent.
  const owner = node?.owner;
  const place = node?.nodeId;
  useEffect(() => {
    if (owner && place) dispatch(handleViewFile(owner, place));
  }, [owner, place]);
  // One that is gone no longer says where it lay.
  const [parent, setParent] = useState(node?.parentNodeId);
  // Setting state while rendering makes React render again at once; the comparison ends this after
  // one round. Once the node is thrown away its parent is no longer followed, so the last good one
  // remains.
  if (node && !isThrownAway && node.parentNodeId !== parent) setParent(node.parentNodeId);
  // A node still in place leads to its parent. Otherwise the remembered parent is used, provided
  // it has a record and its path ends at this root: with root 3, parent 7 with the path 7, 3 is
  // taken. If 7 has gone too, the way leads to 3.
  const back = () => {
    const left = indexedObjects(state()).nodeId.get(parent ?? 0);
    // Compared as text, so that 3 and "3" count as the same id.
    const isThere = String(left?.tree_path.at(-1)) === String(rootNodeId);
    open((!isThrownAway && node?.parentNodeId) || (isThere ? parent! : rootNodeId));
  };

  // A missing node counts only after loading has ended, since until then it may still arrive.
  // Being thrown away counts only for a FOLDER.
  const isLost = (isGone && !loading) || (isThrownAway && node?.type === FOLDER);
  // An effect event sees the latest back without being a dependency, so people are moved and told
  // once each time isLost becomes true, not at every render.
  const leave = useEffectEvent(() => {
    back();
    flashMessage(i18n.t('mobile:itemWasDeleted'));
  });
  useEffect(() => {
    if (isLost) leave();
  }, [isLost]);

  if (node?.type === QM_WHITEBOARD) return <FolderImages folder={folder} onOpen={open} onBack={back} />;
  // The screen is looked up by its route instead of being imported, so its props have to be stated
  // here. The key gives each list a fresh screen.
  if (node?.type === QM_TEAM_LIST) {
    const TeamList = screenOf(ROUTES.teamList) as ComponentType<{ jid: string; name: string; onBack: () => void }>;
    return createElement(TeamList, { key: node.jid, jid: node.jid, name: node.name, onBack: back });
  }
  return <Listing folder={folder} onOpen={open} />;
};

/**
 * The comparison goes field by field, so a folder object built anew with the same contents causes
 * no new render.
 */
export const FilesTab = () => <FileManager folder={useSelect(shareFolder, shallowEqual)} />;
export const ArchiveTab = () => <FileManager folder={useSelect(archiveFolder, shallowEqual)} />;

const styles = StyleSheet.create({
  screen: { flex: 1, marginTop: TAB_BAR_HEIGHT },
  fill: { flex: 1 },
  resources: { backgroundColor: INCIDENT_RESOURCES },
  noResources: { backgroundColor: '#312f3c' },
});
