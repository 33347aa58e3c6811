/*
 * Chooses the ground of the map and what lies over it, in a panel with two tabs and in windows for
 * the longer choices. What is to last goes into the stored whiteboard view through `changeView`;
 * the open tab, the open window, the layers over an outside map and the unfinished choice of other
 * sets live in the toolbar's state. Over an outside map the panel offers that map's own layers and
 * calls the page directly. Otherwise its entries close the panel and open a window or a dialog,
 * which writes to the view when it is saved or closed.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN_TRANSPARENT, QM_LIGHT_GREEN, QM_WHITE } from '../../core/colors';
import { naturalSort } from '../../core/utils';
import { getWhiteboard, updateWhiteboardView } from '../../data/drawings/actions';
import { FeatureLayerActions } from '../../data/drawings/featureLayers';
import { importFeatureLayer } from '../../data/drawings/importMessages';
import type { MapLayer, OutsideMap } from '../../data/drawings/pageContract';
import type { FeedGroup, WhiteboardView } from '../../data/drawings/slices';
import type { DepartmentIntegration, IntegrationGroup } from '../../data/sets/types';
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import { action } from '../../data/view/menu';
import type { ModalOption } from '../../data/view/modalMetadata';
import { hideModal, showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { CommonIcons } from '../../icons/common';
import { FileIcons } from '../../icons/files';
import { MapToolIcons } from '../../icons/mapTools';
import { dispatch, state, type State } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { useBackKey } from '../../ui/backKey';
import { ClearOfTalk } from '../../ui/ClearOfTalk';
import { CloseButton } from '../../ui/CloseButton';
import { featureModals } from '../../ui/modalRegistry';
import { SelectOptions } from '../../ui/SelectOptions';
import { centeredRow, cover, font, HANDLE_HEIGHT } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';
import { BaseLayers } from '../bars/BaseLayers';
import { baseLayers, mapLayers, mapView, outsideGround, overlaysAmong } from '../view';
import type { ToolbarModule } from './modules';
import { useToolbarState, type Toolbar } from './toolbar';

const { RemoteFeatureLayers, FeatureLayerObjects, GroupOverlaysModal, DepartmentSelectorModal } = featureModals;

type GroupOverlays = NonNullable<WhiteboardView['otherGroupOverlays']>;

export type LayersState = {
  /** The layer panel is open, at this half of it. */
  layerPanel?: 'base' | 'feature';
  /** What lies over an outside map, for as long as the toolbar is there. */
  outsideLayers?: readonly string[];
  /** What other sets will show on the map once their window closes. */
  groupOverlays?: GroupOverlays;
};

/**
 * Reads the store at the time of the call unless a state is given. A view with nothing stored yet
 * counts as an empty object, so callers can take fields from it and need defaults only for those
 * fields.
 */
const viewOf = (toolbar: Toolbar, { whiteboardViews } = state()): WhiteboardView => whiteboardViews[toolbar.host().view] ?? {};
const changeView = (toolbar: Toolbar, props: WhiteboardView) => dispatch(updateWhiteboardView(toolbar.host().view, props));

export const openLayerModal = (toolbar: Toolbar) => toolbar.set({ layerPanel: 'feature' });
const closePanel = (toolbar: Toolbar) => toolbar.set({ layerPanel: undefined });

/** The page tells the new ground with its view, and so it is kept. What belongs to the old one could not be taken off any more. */
const setLayer = (toolbar: Toolbar, layer: MapLayer) => {
  // Has to run before the list is emptied below, as these ids are the toolbar's only record of
  // what was added over the outside map.
  for (const id of toolbar.state().outsideLayers ?? []) toolbar.call('removeOverlayLayer', id);
  toolbar.call('setLayer', layer);
  toolbar.set({ outsideLayers: undefined });
  closePanel(toolbar);
};

const outsideMaps = (now: State): OutsideMap[] => activeWorkspace(now)?.esri_maps ?? [];

/** The department's own grounds, and those of the set's outside maps. */
const baseOptions = (now: State): ModalOption[] => {
  // With no ground known yet both values are undefined.
  const { id: current, esriIntegrationId } = mapView(now).layer ?? {};
  // While an outside map is the ground, no ground of the department is marked, even if its id were
  // the same.
  const own = baseLayers(now).map((layer) => ({ text: layer.name, value: layer, selected: !esriIntegrationId && layer.id === current }));
  // Outside maps are recognised by the id of the map and not by that of the layer, so
  // `esriIntegrationId` has to hold a `mapId` for the mark to appear.
  const outside = outsideMaps(now).map((map) => ({
    text: map.title,
    value: outsideGround(map),
    selected: esriIntegrationId === map.mapId,
  }));
  // Both sources are sorted together, so outside maps stand among the department's own grounds by
  // name and not in a block behind them.
  return [...own, ...outside].map((option) => ({ ...option, radio: true })).sort((a, b) => naturalSort(a.text, b.text));
};

const toggleOutsideLayer = (toolbar: Toolbar, layer: MapLayer) => {
  // The state is read at the press, not when the row was built. With `[a, b]` shown, pressing b
  // removes it from the page and leaves `[a]`; pressing c adds it and gives `[a, b, c]`. Page and
  // list must change together, since the list decides which call comes next.
  const { outsideLayers = [] } = toolbar.state();
  const isShown = outsideLayers.includes(layer.id);
  if (isShown) toolbar.call('removeOverlayLayer', layer.id);
  else toolbar.call('addOverlayLayer', layer);
  toolbar.set({ outsideLayers: isShown ? outsideLayers.filter((id) => id !== layer.id) : [...outsideLayers, layer.id] });
  closePanel(toolbar);
};

/** What can lie over an outside map: only what belongs to it. */
const outsideOptions = (toolbar: Toolbar, mapId: string): ModalOption[] => {
  // A map that is no longer among those of the set gives an empty list.
  const layers = outsideMaps(state()).find((map) => map.mapId === mapId)?.featureLayers ?? [];
  return overlaysAmong(layers).map((layer) => ({
    text: layer.name,
    value: layer.id,
    selected: toolbar.state().outsideLayers?.includes(layer.id),
    onSelect: () => toggleOutsideLayer(toolbar, layer),
  }));
};

/**
 * Feeds whose groups are missing or empty are dropped here. Both the entry in the panel and the
 * dialog rely on it, so the dialog is not offered without a single group to choose.
 */
const feedsOf = ({ depts, defaultDept }: State) => (depts[defaultDept]?.integrations ?? []).filter(({ groups }) => groups?.length);

/**
 * A group without a place in the order counts as Infinity and comes after the numbered ones: 2
 * against none gives -Infinity. Two without a place give Infinity - Infinity, which is NaN and
 * falsy, so the names decide, as they do for equal numbers.
 */
const inListOrder = (a: IntegrationGroup, b: IntegrationGroup) =>
  (a.listOrder ?? Infinity) - (b.listOrder ?? Infinity) || naturalSort(a.displayName ?? '', b.displayName ?? '');

/** What outside services report is shown or hidden group by group; only the close button takes it over. */
const selectExternalLocationGroups = (toolbar: Toolbar) => {
  // A copy, since the rows add and delete keys in place. The store keeps its own record until the
  // dialog is closed.
  const chosen: Record<string, FeedGroup> = { ...viewOf(toolbar).integrationOverlays };
  const row =
    ({ integration_id: integrationId, name: type }: DepartmentIntegration) =>
    (group: IntegrationGroup): ModalOption => ({
      text: group.displayName,
      value: group.groupId,
      multiLayerSelect: true,
      selected: group.groupId in chosen,
      // Asks `chosen` again at each press instead of trusting `selected`, which holds only what
      // was true when the dialog opened. The group is stored whole, together with the id and name
      // of its integration, which the group alone is not relied on to carry.
      onSelect: () => {
        if (group.groupId in chosen) delete chosen[group.groupId];
        else chosen[group.groupId] = { ...group, integrationId, type };
      },
    });
  // The `!` rests on `feedsOf`, which lets through only feeds with groups. The groups are copied
  // before sorting because `sort` works in place and would reorder the array in the store.
  const options = feedsOf(state())
    .map((feed) => ({ title: feed.display_name ?? feed.name, data: [...feed.groups!].sort(inListOrder).map(row(feed)) }))
    .sort((a, b) => naturalSort(a.title, b.title));
  const handleRequestClose = () => changeView(toolbar, { integrationOverlays: chosen });
  const label = i18n.t('wb:externalLocationFeeds');
  dispatch(showModal({ type: 'sectionedSelect', label, options, batchOnSelect: true, hasSearch: true, handleRequestClose }));
};

/**
 * Names all three kinds, so that `toggleOverlay` can take any of them apart and `closeQMgroups`
 * can list the annotations even where a view has stored nothing.
 */
const NO_OVERLAYS: GroupOverlays = { locations: {}, annotations: {}, files: {} };

/**
 * The window works on a draft. Stored kinds replace the empty ones: a view that holds only `files`
 * still gets empty `locations` and `annotations`.
 */
const openQMgroups = (toolbar: Toolbar) =>
  toolbar.set({ window: 'groupOverlays', groupOverlays: { ...NO_OVERLAYS, ...viewOf(toolbar).otherGroupOverlays } });

/**
 * Works on the draft in the toolbar, not on the view. The records serve as sets, with each jid as
 * its own value: `{ a: 'a' }` becomes `{}` when a is pressed, and `{ a: 'a', b: 'b' }` when b is.
 * New objects are built each time, as the draft may share its records with the store.
 */
const toggleOverlay = (toolbar: Toolbar, kind: keyof GroupOverlays) => (jid: string) => {
  const { groupOverlays = NO_OVERLAYS } = toolbar.state();
  const { [jid]: shown, ...others } = groupOverlays[kind];
  toolbar.set({ groupOverlays: { ...groupOverlays, [kind]: shown ? others : { ...others, [jid]: jid } } });
};

const closeQMgroups = (toolbar: Toolbar) => {
  // The draft has to be taken out before the next line clears it.
  const { groupOverlays: otherGroupOverlays = NO_OVERLAYS } = toolbar.state();
  toolbar.set({ window: undefined, groupOverlays: undefined });
  dispatch(hideModal());
  changeView(toolbar, { otherGroupOverlays });
  // Goes through every set whose annotations are chosen, not just those added now. The user's own
  // jid is looked up among the users when no group has it; a jid that is neither has no map and is
  // passed over.
  const { groups, users, me } = state();
  for (const jid of Object.keys(otherGroupOverlays.annotations)) {
    const { map } = groups[jid] ?? (jid === me ? users[me] : {});
    if (map) void dispatch(getWhiteboard(map));
  }
};

/** What can be laid over the map. */
const overlayOptions = (toolbar: Toolbar, now: State): ModalOption[] => {
  // Closes the panel before the press runs, so that a window or dialog does not open with the
  // panel still there. The panel itself ignores the returned value.
  const entry = (text: string, icon: string, press: () => unknown) =>
    action(i18n.t(text), icon, () => {
      closePanel(toolbar);
      press();
      return true;
    });
  // Only prepares the handler; the window is set when the entry is pressed.
  const open = (window: NonNullable<ReturnType<Toolbar['state']>['window']>) => () => toolbar.set({ window });
  // Two entries depend on the state: feature layer objects need the `FeatureData` capability, and
  // the location feeds need at least one feed with groups.
  return [
    entry('wb:mapFeatureLayers', MapToolIcons.geotagIcon(), open('remoteLayers')),
    ...(now.capabilities.Objects?.FeatureData ? [entry('wb:featureLayerObjects', FileIcons.featureLayer(), open('layerObjects'))] : []),
    entry('wb:qmGroupLayers', CommonIcons.groupIcon(), () => openQMgroups(toolbar)),
    ...(feedsOf(now).length
      ? [entry('wb:externalLocationFeeds', MapToolIcons.externalLocationsIcon(), () => selectExternalLocationGroups(toolbar))]
      : []),
    entry('wb:deptUserLocations', CommonIcons.deptUserLocationsIcon(), open('departments')),
  ];
};

const TABS = [
  { tab: 'base', label: 'wb:baseMap', icon: MapToolIcons.mapLayersIcon },
  { tab: 'feature', label: 'wb:featureLayers', icon: MapToolIcons.mapOverlaysIcon },
] as const;

type Properties = { toolbar: Toolbar };

/** Chooses the ground of the map and what lies over it. */
const LayerPanel = ({ toolbar }: Properties) => {
  const { t } = useTranslation();
  // The outside layers are read here for the key of the list further down: when they change, the
  // list is mounted anew and starts from the new marks.
  const { layerPanel, outsideLayers } = useToolbarState(toolbar);
  useBackKey(() => closePanel(toolbar));
  // `baseOptions` builds new objects at each call, so comparing by identity would report a change
  // every time. `sameOptions` keeps the old array while the rows look alike.
  const bases = useSelect(baseOptions, sameOptions);
  const outsideMap = useSelect((now) => mapView(now).layer?.esriIntegrationId);
  // The ground decides which list is offered. Both are built while rendering from the store as it
  // is then; the component does not subscribe to everything they read.
  const overlays = outsideMap ? outsideOptions(toolbar, outsideMap) : overlayOptions(toolbar, state());
  return (
    <View style={styles.panel}>
      <View style={styles.tabs}>
        <View role="tablist" style={styles.tablist}>
          {TABS.map(({ tab, label, icon }) => (
            <Touch
              key={tab}
              role="tab"
              aria-selected={tab === layerPanel}
              onPress={() => toolbar.set({ layerPanel: tab })}
              style={[styles.tab, tab === layerPanel && styles.current]}
            >
              <SvgUri width={28} height={28} svgXmlData={icon()} />
              <Text style={styles.label}>{t(label)}</Text>
            </Touch>
          ))}
        </View>
        <CloseButton color={QM_WHITE} size={20} style={styles.close} onPress={() => closePanel(toolbar)} />
      </View>
      <ClearOfTalk>
        {layerPanel === 'base' ? (
          <BaseLayers options={bases} onOptionPress={({ value }) => setLayer(toolbar, value)} />
        ) : (
          <SelectOptions
            key={outsideLayers?.join(' ')}
            metadata={{ type: 'select', options: overlays }}
            onSelect={({ onSelect }) => void onSelect?.()}
          />
        )}
      </ClearOfTalk>
    </View>
  );
};

/**
 * Compares what a row shows, its text and its mark, place by place. The lengths come first, so
 * that `b[index]` exists for every row.
 */
const sameOptions = (a: ModalOption[], b: ModalOption[]) =>
  a.length === b.length && a.every(({ text, selected }, index) => text === b[index].text && selected === b[index].selected);

const RIGHTS = { visibility: true, location_tracking: true };

const LayerWindows = ({ toolbar }: Properties) => {
  // All hooks stand above the early return, because React needs them in the same order at every
  // render, with or without a workspace.
  const { window, groupOverlays = NO_OVERLAYS } = useToolbarState(toolbar);
  const theme = useSelect((now) => now.theme);
  const layers = useSelect(mapLayers);
  const set = useSelect(activeWorkspace);
  if (!set) return null;

  const onRequestClose = () => toolbar.set({ window: undefined });
  const shared = { visible: true, theme, setId: toolbar.host().view, onRequestClose };
  // The map itself adds and removes what the view names.
  const saveLayers = (chosen: Set<string>) => changeView(toolbar, { featureOverlays: [...chosen] });
  const saveObjects = (chosen: Set<string>) => {
    // Read before the view changes; afterwards every chosen object would count as known and none
    // would be asked for. With `[a]` before and a and b chosen, only b is wanted.
    const { featureLayerObjects: before = [] } = viewOf(toolbar);
    changeView(toolbar, { featureLayerObjects: [...chosen] });
    for (const jid of chosen) if (!before.includes(jid)) void dispatch(FeatureLayerActions.want(jid));
  };
  return (
    <>
      {window === 'remoteLayers' && <RemoteFeatureLayers {...shared} layers={layers} handleSave={saveLayers} />}
      {window === 'layerObjects' && (
        <FeatureLayerObjects
          {...shared}
          nodeId={set.rootNodeId}
          handleSave={saveObjects}
          handleImport={(jid: string, name: string) =>
            void dispatch(importFeatureLayer(set, { jid, name }, () => toolbar.host().keepOverlay?.(jid)))
          }
        />
      )}
      {window === 'groupOverlays' && (
        <GroupOverlaysModal
          visible
          theme={theme}
          otherGroupOverlays={groupOverlays}
          handleLocationsPress={toggleOverlay(toolbar, 'locations')}
          handleAnnotationsPress={toggleOverlay(toolbar, 'annotations')}
          handleFilesPress={toggleOverlay(toolbar, 'files')}
          onRequestClose={() => closeQMgroups(toolbar)}
        />
      )}
      {window === 'departments' && (
        <DepartmentSelectorModal
          visible
          multiselect
          selected={viewOf(toolbar).externalDepts ?? []}
          permissions={RIGHTS}
          onSelect={(chosen?: ReadonlySet<string>) => {
            // Called without a choice, this stores an empty list and so takes all outside
            // departments off the view.
            changeView(toolbar, { externalDepts: [...(chosen ?? [])] });
            onRequestClose();
          }}
          onRequestClose={onRequestClose}
        />
      )}
    </>
  );
};

/**
 * Panel and windows hang on different fields, `layerPanel` and `window`, which is why an entry can
 * close the one and open the other.
 */
export const layers: ToolbarModule = {
  // The tab of the map was held.
  events: { tabHeld: openLayerModal },
  Windows: LayerWindows,
  panel: { isOpen: (toolbar) => !!toolbar.state().layerPanel, Panel: LayerPanel },
};

const styles = StyleSheet.create({
  panel: { ...cover, paddingTop: HANDLE_HEIGHT, backgroundColor: '#000' },
  tabs: { flexDirection: 'row' },
  tablist: { flexDirection: 'row', flex: 1 },
  // The longer name gets the more room.
  tab: {
    ...centeredRow,
    flexGrow: 1,
    flexShrink: 1,
    justifyContent: 'center',
    gap: 8,
    minHeight: 56,
    paddingHorizontal: 6,
    borderBottomWidth: 3,
    borderColor: 'transparent',
  },
  current: { borderColor: QM_LIGHT_GREEN, backgroundColor: QM_GREEN_TRANSPARENT },
  close: { width: 52, minHeight: 56 },
  label: { flexShrink: 1, color: QM_WHITE, ...font.BOLD, fontSize: 16 },
});
