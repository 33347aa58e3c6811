/*
 * Finds things on the map: users, files, addresses, coordinates and callers. The menu of
 * openSearchOnMapModal either opens a window or asks for a text, and the answer moves the map or
 * sets a marker. Lookups run while the user goes on working, so each takes a check from
 * beginLookup and drops its answer when that check says it is no longer wanted. The address search
 * lives in the toolbar state under search, from which the search bar takes the place that can
 * become the home.
 */
import { flashMessage } from '../../core/flashMessage';
import { uuid } from '../../core/utils';
import { GEOCODER_NO_RESULTS, type GeocodeResult, type SearchError } from '../../data/drawings/geocoder';
import type { Extent, Position, SelectedFeature } from '../../data/drawings/pageContract';
import { accessOf, projectionOf } from '../../data/drawings/projections';
import { WhiteboardApi } from '../../data/drawings/whiteboardApi';
import { objectUnread } from '../../data/files/objectSlices';
import { FOLDER } from '../../data/files/objectTypes';
import type { ObjectRecord } from '../../data/files/types';
import { hasPlace } from '../../data/positions/records';
import { setByJid } from '../../data/sets/selectors';
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import { failureText } from '../../data/transfers/failure';
import { action } from '../../data/view/menu';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { MapToolIcons } from '../../icons/mapTools';
import { isRefusal, RequestError } from '../../net/request';
import { dispatch, state, type State } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { stringToLonLat } from '../../ui/coordinates';
import { featureModals } from '../../ui/modalRegistry';
import { validateMobileNumber } from '../../ui/phoneValidators';
import { configuredProjection, withinProjection } from '../../ui/projectionValidators';
import { isCoordinate, isNotEmpty } from '../../ui/validators';
import { SearchAddressActions } from '../bars/toolHeaders';
import { markCall } from '../pages';
import { mapView } from '../view';
import { askResolution } from './asking';
import { beginLookup } from './lookups';
import type { ToolbarModule } from './modules';
import { goToResource, placeOf } from './people';
import { canEditProfile } from './permissions';
import { reverseGeocode, setHomeLocation } from './places';
import { clearSelection, setActiveTool, toolOf, TOOL_TYPE, useToolbarState, type Toolbar } from './toolbar';

const { UserPickerModal, FilePicker } = featureModals;

export type FindingState = {
  /** An address search, from the question to the last look at its results. */
  search?: { running?: boolean; results?: GeocodeResult[]; error?: SearchError; place?: Position };
  /** What the map shows, so that the geocoder looks there first. */
  bounds?: { radius: number; bbox: Extent };
};

/**
 * The rest is spread last, so a caller can override clearText.
 */
const input = (label: string, rest: Omit<Parameters<typeof showModal>[0], 'type' | 'label'>) =>
  dispatch(showModal({ type: 'input', label: i18n.t(label), clearText: true, ...rest }));

const searchAddress = async (toolbar: Toolbar, address: string) => {
  const isWanted = beginLookup(toolbar);
  toolbar.set({ search: { running: true } });
  setActiveTool(toolbar, TOOL_TYPE.SEARCH_ADDRESS);
  // The longitude is brought into the range from -180 up to, but not including, 180: 190 becomes
  // -170 and -190 becomes 170. The second remainder is needed because % keeps the minus sign.
  const [lon, lat] = mapView(state()).center;
  // A map can be turned round the world more than once.
  const place = { lon: ((((lon + 180) % 360) + 360) % 360) - 180, lat };
  const search = await WhiteboardApi.geocode({ address, list: 1, ...place, ...toolbar.state().bounds })
    .then(({ body }): FindingState['search'] => {
      // Empty records go before the numbering, so the labels count without gaps. A result without
      // a place stays in the list, and one without an id gets a random one. A body that is not a
      // list throws here and ends up in the catch below.
      const results = (body as GeocodeResult[]).filter(Boolean).map((result, index) => ({
        ...result,
        ...(hasPlace(result) && { lat: Number(result.lat), lon: Number(result.lon) }),
        label: i18n.t('geocoder:result:title', { idx: index + 1, name: result.name ?? '' }),
        place_id: result.place_id ?? uuid(),
      }));
      // An empty list is kept as an error, so the state holds either results or a reason for
      // having none.
      return results.length ? { results } : { error: { key: GEOCODER_NO_RESULTS } };
    })
    // An answer that cannot be read ends the search too.
    .catch((error: RequestError) => ({ error: { key: error.key, reason: failureText(error) } }));
  // The answer counts only if no newer lookup has begun and the user is still at the address
  // search.
  if (isWanted() && toolOf(toolbar) === TOOL_TYPE.SEARCH_ADDRESS) toolbar.set({ search });
};

export const findAddress = (toolbar: Toolbar) => {
  // Asked before the dialog opens, so that the page can answer through setSearchBounds while the
  // user types. Without an answer the search goes out with the bounds known before, or with none.
  toolbar.call('getSearchBounds');
  const onSubmit = (address: string) => {
    void searchAddress(toolbar, address);
    return true;
  };
  input('wb:lookupAddress', { validators: [isNotEmpty], onSubmit });
};

export const resetAddressSearch = (toolbar: Toolbar) => {
  // What is still under way comes for nobody.
  beginLookup(toolbar);
  // The whole search goes, its place included, so whoever still needs the place must read it
  // before this call.
  toolbar.set({ search: undefined });
  setActiveTool(toolbar, TOOL_TYPE.PAN);
};

/** One of the results is looked at. What has no place must not leave the former one to become the home. */
export const handlePanToSearchMarker = (toolbar: Toolbar, place: Position | undefined, label: string, address = '') => {
  if (place) {
    toolbar.host().injectScript(markCall('renderLookup', place, label, address));
    toolbar.call('panToCoordinates', place);
  } else toolbar.call('removeMarker', 'lookupMarker');
  // The results stay, and only the place is replaced. It is written even when undefined, which
  // also disables setting the home.
  toolbar.set({ search: { ...toolbar.state().search, place } });
};

const lookupCoordinates = (toolbar: Toolbar) => {
  const { layer } = mapView(state());
  const projection = layer && projectionOf(layer);
  // Where the projection has no extent of its own, the one of the layer serves. Without a layer
  // both values stay undefined.
  const extent = projection && (projection.getExtent() ?? accessOf(layer!).maxExtent);
  const onSubmit = (text: string) => {
    const place = stringToLonLat(text);
    // A boolean instead of a place means that there is nothing to look up.
    if (typeof place === 'boolean') return false;
    void reverseGeocode(toolbar, [place.longitude, place.latitude]);
    return true;
  };
  input('wb:lookupCoords', {
    validators: [configuredProjection(projection, extent), isCoordinate, withinProjection(projection, extent)],
    onSubmit,
  });
};

const departmentOf = ({ depts, defaultDept }: State) => depts[defaultDept];

/** A lost connection must not read as if nobody had called. */
const callerFailure = (error: unknown, reason: string) => {
  // The order decides: a translated key of the error wins, then a request that failed without
  // being refused, and all else reads as no data. That includes the plain error findCaller throws
  // for a missing position.
  const { key = '' } = error as RequestError;
  if (key && i18n.exists(key)) return i18n.t(key, { reason });
  return error instanceof RequestError && !isRefusal(error) ? failureText(error) : i18n.t('rapidsos:error:no_data_found', { reason });
};

/** Where somebody is who has called for help. */
const findCaller = async (toolbar: Toolbar, typed: string, integrationId: string) => {
  const isWanted = beginLookup(toolbar);
  try {
    // All but the digits is dropped: "+31 (0)20" is asked for as "31020".
    const { jid, latitude, longitude } = await WhiteboardApi.rapidSOSApi(typed.replace(/\D/g, ''), toolbar.host().view, integrationId);
    if (!isWanted()) return;
    // Happens before the position is looked at, so it also holds for a caller who has none yet.
    dispatch(objectUnread(jid));
    const place = placeOf({ lon: longitude, lat: latitude });
    // Thrown to reach the catch below, which tells the user that there is no data.
    if (!place) throw new Error('A caller without a position');
    toolbar.call('panToCoordinates', place);
  } catch (error) {
    // A failure of a lookup that is no longer wanted stays silent.
    if (isWanted()) flashMessage(callerFailure(error, typed));
  }
};

const lookupCaller = (toolbar: Toolbar) => {
  // The result has the meaning of isLast in the menu below: true when the matter ends here, false
  // when a question follows that takes the place of the menu.
  const integration = departmentOf(state())?.integrations?.find(({ name }) => name === 'rapidsos_integration');
  if (!integration) {
    flashMessage(i18n.t('wb:rapidSOSNoIntegration'));
    return true;
  }
  const onSubmit = (typed: string) => {
    void findCaller(toolbar, typed, String(integration.integration_id));
    return true;
  };
  input('wb:phoneNum', { keyboard: 'phone-pad', validators: [validateMobileNumber], onSubmit });
  return false;
};

export const openSearchOnMapModal = (toolbar: Toolbar) => {
  // The result of press is dropped; only isLast tells whether the menu is done.
  const entry = (text: string, icon: string, press: () => unknown, isLast = false) =>
    action(i18n.t(text), icon, () => {
      press();
      return isLast;
    });
  const options = [
    entry('wb:findUser', MapToolIcons.findUserIcon(), () => toolbar.set({ window: 'findUser' }), true),
    entry('wb:findFile', MapToolIcons.findFileIcon(), () => toolbar.set({ window: 'findFile' }), true),
    // The next question takes the place of this one.
    entry('wb:lookupAddress', MapToolIcons.findAddress(), () => findAddress(toolbar)),
    entry('wb:lookupCoords', MapToolIcons.lookupCoordinatesIcon(), () => lookupCoordinates(toolbar)),
    departmentOf(state())?.use_rapidsos && action(i18n.t('wb:rapidSOS'), MapToolIcons.rapidSOSIcon(), () => lookupCaller(toolbar)),
  ];
  dispatch(showModal({ type: 'select', label: i18n.t('wb:findOnMap'), options }));
};

/**
 * The loose comparison catches null and undefined but lets 0 pass, so a file on the equator still
 * counts as placed.
 */
const isPlaced = ({ latitude, longitude }: ObjectRecord) => latitude != null && longitude != null;

/** The sets whose files the map shows, and my own workspace. */
const rootsOf = (now: State) => {
  const others = Object.keys(now.whiteboardViews[now.activeGroups[0]]?.otherGroupOverlays?.files ?? {}).flatMap((jid) => {
    const set = setByJid(now, jid);
    return set && set.myAffiliation !== 'none' ? set : [];
  });
  // A set without a root node adds nothing, and a root that occurs twice is listed once.
  return [...new Set([activeWorkspace(now), now.users[now.me], ...others].flatMap((set) => set?.rootNodeId ?? []))];
};

/**
 * Both windows hang on the same field, so at most one is open. The file picker shows folders even
 * without a position, since the files lie inside them, but leaves out recycle bins and files that
 * have no place.
 */
const FindWindows = ({ toolbar }: { toolbar: Toolbar }) => {
  const { window } = useToolbarState(toolbar);
  const close = () => toolbar.set({ window: undefined });
  const findFile = (file: ObjectRecord) => {
    // The coordinates can be text in the record, and the page takes the longitude first.
    toolbar.call('panToCoordinates', [Number(file.longitude), Number(file.latitude)]);
    close();
  };
  return (
    <>
      {window === 'findUser' && (
        <UserPickerModal
          visible
          label={i18n.t('wb:findUser')}
          options="resources"
          onSelect={(id: string) => goToResource(toolbar, id)}
          onRequestClose={close}
        />
      )}
      {window === 'findFile' && (
        <FilePicker
          visible
          rootNodes={rootsOf(state())}
          filter={(file: ObjectRecord) => (file.type === FOLDER ? !file.is_recycle_bin : isPlaced(file))}
          onFileSelect={findFile}
          onRequestClose={close}
        />
      )}
    </>
  );
};

const SearchBar = ({ toolbar }: { toolbar: Toolbar }) => {
  const { search } = useToolbarState(toolbar);
  const mayChange = useSelect(canEditProfile);
  const setHome = () =>
    askResolution(toolbar, (resolution) => {
      // Read when the resolution arrives and not when the button is pressed, so the place looked
      // at last becomes the home.
      const { place } = toolbar.state().search ?? {};
      toolbar.call('removeMarker', 'lookupMarker');
      if (place) setHomeLocation(toolbar, place, resolution);
      // Comes last because it clears the search, and the place with it.
      resetAddressSearch(toolbar);
    });
  return (
    <SearchAddressActions
      onReSearch={() => {
        // The old search ends before the new question is asked, so its results are gone even if
        // the user types nothing.
        resetAddressSearch(toolbar);
        findAddress(toolbar);
      }}
      onSetHomeLocation={setHome}
      canSetHomeLocation={!!search?.place && mayChange}
    />
  );
};

/** An address that has been looked up becomes the home. */
const handleSetHomeLocation = (toolbar: Toolbar, { id, geometry }: SelectedFeature) =>
  askResolution(toolbar, (resolution) => {
    // The looked-up marker and its selection go first; the home is then set at the same point.
    toolbar.call('removeMarker', id);
    clearSelection(toolbar);
    setHomeLocation(toolbar, geometry.coordinates as Position, resolution);
  });

/**
 * Leaving the address search for another tool also resets it, so no results outlive their bar. An
 * event without bounds keeps the former ones.
 */
export const finding: ToolbarModule = {
  events: { setSearchBounds: (toolbar, bounds?: FindingState['bounds']) => bounds && toolbar.set({ bounds }) },
  bars: { [TOOL_TYPE.SEARCH_ADDRESS]: SearchBar },
  leave: { [TOOL_TYPE.SEARCH_ADDRESS]: resetAddressSearch },
  selection: { onSetHomeLocation: handleSetHomeLocation },
  Windows: FindWindows,
};
