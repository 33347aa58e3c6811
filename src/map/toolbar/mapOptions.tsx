/*
 * Builds the entries of the options menu of a map and draws the two tracking windows that some of
 * them open. The record at the end hands both to the toolbar; the entries are built anew each time
 * the menu is opened, so which of them appear depends on the store at that moment. A press may set
 * `window` in the toolbar state, which the windows here watch, dispatch to the store, or hand over
 * to a neighbouring module.
 */
import { QM_GREEN } from '../../core/colors';
import { formatLatLon } from '../../core/utils';
import { clearLocation, deadReckonMe } from '../../data/positions/byHand';
import { activeGroupResources } from '../../data/positions/selectors';
import { TRACKING_MANUAL } from '../../data/positions/slices';
import { groupCheckout } from '../../data/sets/actions';
import { myLocation } from '../../data/sets/workspaceSelectors';
import { action } from '../../data/view/menu';
import type { ModalOption } from '../../data/view/modalMetadata';
import { hideModal, showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { CommonIcons } from '../../icons/common';
import { FileIcons } from '../../icons/files';
import { MapToolIcons } from '../../icons/mapTools';
import { TabIcons } from '../../icons/tabs';
import { dispatch, state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { copyToClipboard } from '../../ui/copyToClipboard';
import { featureModals } from '../../ui/modalRegistry';
import { pickPoint } from './asking';
import { openSearchOnMapModal } from './finding';
import { openLayerModal } from './layers';
import type { ToolbarModule } from './modules';
import { createOfflineView, showOfflineMaps } from './offline';
import { canEditProfile } from './permissions';
import { setHomeLocation } from './places';
import { downloadAsPng, openSnapshotMenu } from './snapshots';
import { setActiveTool, TOOL_TYPE, useToolbarState, type Toolbar } from './toolbar';

const { SetTrackingModal, UserTrackingModal } = featureModals;

/** Which department has which colour on the map. */
const showLegend = () => {
  const { depts } = state();
  // Users without a default department drop out here, because `flatMap` flattens the empty list
  // away.
  const jids = Object.values(activeGroupResources(state())).flatMap(({ user }) => user.defaultDept ?? []);
  // Ten people of one department give one entry; the order is that of first appearance.
  const options = [...new Set(jids)].map((jid) => {
    // A department that is not in the store still gets an entry, with no text and a white icon.
    const { alias, name, color } = depts[jid] ?? {};
    return action(alias || name || '', CommonIcons.deptManagerIcon(color ? `#${color}` : '#fff'), () => true);
  });
  dispatch(showModal({ type: 'select', label: i18n.t('wb:deptLegend'), options }));
};

const deadReckon = (toolbar: Toolbar) =>
  pickPoint(toolbar, 'deadReckon', (place) => {
    // The point is known only in this callback, so the position is set here, and the tool goes
    // back to panning afterwards.
    dispatch(deadReckonMe(place));
    setActiveTool(toolbar, TOOL_TYPE.PAN);
  });

/** The menu behind the options button of a map. */
const entriesOf = (toolbar: Toolbar): ModalOption[] => {
  // All conditions below read this one state, so they agree with each other.
  const now = state();
  const place = myLocation(now);
  // Gives a list of one entry or an empty one, so that `flat` at the end removes what is not
  // shown. `opensNext` marks a press that shows a further modal: it then answers false instead of
  // true, so the new modal is not closed along with this menu.
  const add = (isShown: unknown, text: string, icon: string, press: () => unknown, opensNext = false) =>
    isShown
      ? [
          action(i18n.t(text), icon, () => {
            press();
            return !opensNext;
          }),
        ]
      : [];
  // The order here is the order in the menu. `place!` holds because that entry exists only with a
  // place, and it copies the place as it was when the menu was built. The PNG entry comes ready
  // made, so it is only wrapped in a list.
  return [
    add(true, 'wb:setTrackingMode', MapToolIcons.setTrackingIcon(), () => toolbar.set({ window: 'trackingMode' })),
    add(now.trackingMode === TRACKING_MANUAL, 'mobile:clearMyLocation', MapToolIcons.clearMyLocationIcon(), () =>
      dispatch(clearLocation()),
    ),
    add(true, 'mobile:deadReckonMyLoc', MapToolIcons.locationMarkerIcon(), () => deadReckon(toolbar)),
    add(true, 'mobile:layerOpts', MapToolIcons.mapLayersIcon(), () => openLayerModal(toolbar)),
    add(true, 'wb:deptLegend', CommonIcons.deptManagerIcon(), showLegend, true),
    add(true, 'wb:findOnMap', MapToolIcons.searchIcon(), () => openSearchOnMapModal(toolbar), true),
    add(true, 'wb:trackUsers', MapToolIcons.trackUserIcon(), () => toolbar.set({ window: 'tracking' })),
    add(canEditProfile(now), 'wb:setHomeLocation', MapToolIcons.setHomeIcon(), () =>
      pickPoint(toolbar, 'home', (home, resolution) => setHomeLocation(toolbar, home, resolution)),
    ),
    add(true, 'common:actions:snapshot', TabIcons.cameraIcon(QM_GREEN), () => openSnapshotMenu(toolbar), true),
    add(place, 'wb:copyMyLocation', FileIcons.copyLocation(), () => copyToClipboard(formatLatLon(place!.lat, place!.lon))),
    add(true, 'wb:downloadMap', MapToolIcons.downloadMap(), () => createOfflineView(toolbar)),
    add(true, 'wb:offlineMaps', MapToolIcons.offlineMaps(), () => showOfflineMaps(toolbar)),
    add(true, 'common:actions:refreshLocations', MapToolIcons.refreshIcon(), () => dispatch(groupCheckout(toolbar.host().view))),
    [downloadAsPng(toolbar)],
  ].flat();
};

const TrackingWindows = ({ toolbar }: { toolbar: Toolbar }) => {
  // Both windows hang on the one `window` field, so at most one of them is open.
  const { window } = useToolbarState(toolbar);
  const { view } = toolbar.host();
  const whiteboardView = useSelect(({ whiteboardViews }) => whiteboardViews[view]);
  const close = () => toolbar.set({ window: undefined });
  // This window also hides the modal of the store when it closes; the one for the tracking mode
  // only clears the field.
  const closeTracking = () => {
    close();
    dispatch(hideModal());
  };
  return (
    <>
      {window === 'trackingMode' && <SetTrackingModal visible onRequestClose={close} />}
      {window === 'tracking' && <UserTrackingModal visible mapJid={view} whiteboardView={whiteboardView} onRequestClose={closeTracking} />}
    </>
  );
};

export const mapOptions: ToolbarModule = { options: { map: entriesOf }, Windows: TrackingWindows };
