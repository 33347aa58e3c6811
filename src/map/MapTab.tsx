import debounce from 'lodash/debounce';
import { useEffect, useImperativeHandle, useRef, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { flattenTree, noop } from '../core/utils';
import { setMapMode } from '../data/account/actions';
import { MapMode } from '../data/account/slices';
import { missingDrawings } from '../data/drawings/openPage';
import { myPrimaryResource } from '../data/positions/selectors';
import { fetchDeptsTree, type DepartmentTreeNode } from '../data/sets/departments';
import { updateDepts } from '../data/sets/records';
import { activeWorkspace } from '../data/sets/workspaceSelectors';
import { MapToolIcons } from '../icons/mapTools';
import { reportFault } from '../net/request';
import { dispatch, state, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import { Progress } from '../ui/Progress';
import type { MapScreen } from '../ui/screens';
import { HANDLE_HEIGHT, TAB_BAR_HEIGHT } from '../ui/styles';
import { useTalkPlace } from '../ui/talkButton';
import { useConnections } from '../ui/useConnections';
import { useIsAcross } from '../ui/useIsAcross';
import { CoordinateOptions } from './CoordinateOptions';
import { EmergencyBanner } from './EmergencyBanner';
import { Chip, DrawingsChip, MapChipRow } from './MapChipRow';
import { MapComponent, type MapHandle } from './MapComponent';
import { MapToolbar } from './toolbar/MapToolbar';
import { tell } from './toolbar/modules';
import { goToHome, goToResource, placeOf, trackedResource, trackResource } from './toolbar/people';
import { resetTool, useToolbarState } from './toolbar/toolbar';
import { useToolbar } from './toolbar/useToolbar';
import { Presentation } from './windows/presentation/Presentation';

/** The names of departments whose people can be shown too. */
const fetchDepartments = (): Thunk<Promise<void>> => async (dispatch) => {
  const departments = await fetchDeptsTree({ visibility: true, location_tracking: true });
  const all = new Map<string, DepartmentTreeNode>();
  for (const tree of departments) flattenTree(tree, all);
  if (all.size > 0) dispatch(updateDepts(Object.fromEntries([...all].map(([jid, { children, ...dept }]) => [jid, dept]))));
};

const QUIET_MS = 500;

type Properties = { ref?: Ref<MapScreen> };

const SetMap = ({ ref }: Properties) => {
  const { t } = useTranslation();
  const map = useRef<MapHandle>(null);
  const [set] = useState(() => activeWorkspace(state())!);
  const toolbar = useToolbar({
    type: 'map',
    jid: set.map ?? '',
    view: set.jid,
    injectScript: (script) => map.current?.injectScript(script),
    addIconData: (icons) => map.current?.addIconData(icons),
    keepOverlay: (id) => map.current?.keepOverlay(id),
    askForMetadata: (metadataIds) => map.current?.sendSubscribeRequest({ metadataIds }),
  });
  const { coordinateMenu, layerPanel, showAnnotations, showIconPalette } = useToolbarState(toolbar);
  const isEditing = useSelect(({ settings }) => settings.map.mode !== MapMode.VIEW);
  const tracked = useSelect((now) => trackedResource(toolbar, now));
  const missing = useSelect((now) => missingDrawings(now, { board: set.map ?? '', owner: set.jid }));
  const me = useSelect((now) => (placeOf(myPrimaryResource(now)) ? myPrimaryResource(now)?.full_jid : undefined));

  const [isPresenting, setPresenting] = useState(false);
  // Both lie over the buttons on the map.
  const isCovered = isPresenting || !!layerPanel;
  const [scale, setScale] = useState<number>();
  const [followScale] = useState(() => debounce(setScale, QUIET_MS, { leading: true, trailing: true }));
  const { height: footer } = useTalkPlace();
  const isAcross = useIsAcross();
  const hasChips = !coordinateMenu && !layerPanel && !showAnnotations;
  const drawingsChip = <DrawingsChip missing={missing} />;
  const chipLines = 1 + Number(!!missing) + Number(!!tracked && !isAcross);

  const connections = useConnections();
  useEffect(() => void dispatch(fetchDepartments()).catch(reportFault), [connections]);
  useEffect(() => followScale.cancel, [followScale]);
  useImperativeHandle(ref, () => ({ onLongPress: () => isEditing && tell(toolbar, 'tabHeld') }));

  const handleToggleMode = () => {
    if (isEditing) resetTool(toolbar);
    dispatch(setMapMode(isEditing ? MapMode.VIEW : MapMode.EDIT));
  };

  const openPresentation = () => {
    resetTool(toolbar);
    setPresenting(true);
  };
  const onEvent = (name: string, ...values: any[]) => {
    if (name === 'metersPerPixel') followScale(values[0]);
    else if (name !== 'longPressMenu' || !isPresenting) tell(toolbar, name, ...values);
  };

  return (
    <View style={styles.screen}>
      {coordinateMenu && <CoordinateOptions coordsOpts={coordinateMenu} />}
      <View style={styles.map}>
        <MapComponent ref={map} callBack={onEvent} />
        <View style={[styles.places, isAcross && styles.inRow, isCovered && styles.hidden]}>
          <IconButton
            accessibilityLabel={t('wb:goToHome')}
            svgFunction={MapToolIcons.goToHomeIcon(QM_GREEN)}
            {...PLACE_BUTTON}
            onPress={() => goToHome(toolbar)}
          />
          <IconButton
            accessibilityLabel={t('wb:goToMyLocation')}
            svgFunction={MapToolIcons.targetIcon(!!me)}
            {...PLACE_BUTTON}
            disabled={!me}
            onPress={() => me && goToResource(toolbar, me)}
          />
        </View>
        <EmergencyBanner set={set.jid} toolbar={toolbar} top={(isAcross ? 12 : HANDLE_HEIGHT + 6) + 44 * chipLines} />
        {/* The list of tools lifts the talk button up to here. */}
        <MapChipRow visible={hasChips}>
          <Chip
            visible={!isPresenting}
            active={isEditing}
            text={t(isEditing ? 'common:labels:canEdit' : 'common:labels:readOnly')}
            onPress={handleToggleMode}
          />
          <Chip active visible={!!tracked} text={t('common:labels:tracking')} onPress={() => trackResource(toolbar, '')} />
          {!isAcross && drawingsChip}
        </MapChipRow>
        {/* A third one would reach the handle, and the talk button from a second line. */}
        <MapChipRow visible={hasChips && isAcross} style={styles.belowPlaces}>
          {drawingsChip}
        </MapChipRow>
        {!isCovered && !showAnnotations && !showIconPalette && (
          <IconButton
            accessibilityLabel={t('presentation:presentation')}
            svgFunction={MapToolIcons.presentation()}
            {...PLACE_BUTTON}
            btnStyle={[styles.place, styles.presentation, isAcross ? styles.beside : { bottom: footer + 8 }]}
            onPress={openPresentation}
          />
        )}
        <MapToolbar toolbar={toolbar} visible={isEditing && !isPresenting} />
        <Presentation visible={isPresenting} context={set.jid} mpp={scale} onClose={() => setPresenting(false)} />
      </View>
    </View>
  );
};

/** The map of the active set, with its tools. */
export const MapTab = (properties: Properties) => {
  // An accepted invitation makes a set active before its record has come.
  const isKnown = useSelect((now) => !!activeWorkspace(now));
  return isKnown ? <SetMap {...properties} /> : <Progress failed={false} onRetry={noop} />;
};

const styles = StyleSheet.create({
  screen: { flex: 1, paddingTop: TAB_BAR_HEIGHT },
  map: { flex: 1 },
  places: { position: 'absolute', top: 8, start: 8, gap: 8 },
  hidden: { display: 'none' },
  presentation: { position: 'absolute', start: 8 },
  // Above the bars of a turned phone there is room for one row.
  inRow: { flexDirection: 'row' },
  beside: { top: 8, start: 112 },
  belowPlaces: { top: 52, start: 8, end: 'auto' },
  place: { borderRadius: 6, backgroundColor: 'rgba(60,60,60,0.85)' },
});
const PLACE_BUTTON = { svgWidth: 22, svgHeight: 22, btnStyle: styles.place };
