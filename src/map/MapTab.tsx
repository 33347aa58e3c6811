import { useEffect, useImperativeHandle, useRef, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { flattenTree } from '../core/utils';
import { setMapMode } from '../data/account/actions';
import { MapMode } from '../data/account/slices';
import { myPrimaryResource } from '../data/positions/selectors';
import { fetchDeptsTree, type DepartmentTreeNode } from '../data/sets/departments';
import { updateDepts } from '../data/sets/records';
import { activeWorkspace } from '../data/sets/workspaceSelectors';
import { MapToolIcons } from '../icons/mapTools';
import { dispatch, state, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import type { MapScreen } from '../ui/screens';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { CoordinateOptions } from './CoordinateOptions';
import { EmergencyBanner } from './EmergencyBanner';
import { Chip, MapChipRow } from './MapChipRow';
import { MapComponent, type MapHandle } from './MapComponent';
import { MapToolbar } from './toolbar/MapToolbar';
import { tell } from './toolbar/modules';
import { goToHome, goToResource, placeOf, trackedResource, trackResource } from './toolbar/people';
import { resetTool, useToolbarState } from './toolbar/toolbar';
import { useToolbar } from './toolbar/useToolbar';

/** The names of departments whose people can be shown too. */
const fetchDepartments = (): Thunk<Promise<void>> => async (dispatch) => {
  const { departments = [] } = (await fetchDeptsTree({ visibility: true, location_tracking: true })) ?? {};
  const all = new Map<string, DepartmentTreeNode>();
  for (const tree of departments) flattenTree(tree, all);
  if (all.size > 0) dispatch(updateDepts(Object.fromEntries([...all].map(([jid, { children, ...dept }]) => [jid, dept]))));
};

/** The map of the active set, with its tools. */
export const MapTab = ({ ref }: { ref?: Ref<MapScreen> }) => {
  const { t } = useTranslation();
  const map = useRef<MapHandle>(null);
  const [set] = useState(() => activeWorkspace(state())!);
  const toolbar = useToolbar({
    ...{ type: 'map', jid: set.map ?? '', view: set.jid },
    injectScript: (script) => map.current?.injectScript(script),
    addIconData: (icons) => map.current?.addIconData(icons),
  });
  const { coordinateMenu } = useToolbarState(toolbar);
  const isEditing = useSelect(({ settings }) => settings.map.mode !== MapMode.VIEW);
  const tracked = useSelect((now) => trackedResource(toolbar, now));
  const me = useSelect((now) => (placeOf(myPrimaryResource(now)) ? myPrimaryResource(now)?.full_jid : undefined));

  useEffect(() => void dispatch(fetchDepartments()), []);
  useImperativeHandle(ref, () => ({ onLongPress: () => isEditing && tell(toolbar, 'tabHeld') }));

  const handleToggleMode = () => {
    if (isEditing) resetTool(toolbar);
    dispatch(setMapMode(isEditing ? MapMode.VIEW : MapMode.EDIT));
  };

  return (
    <View style={styles.screen}>
      {coordinateMenu && <CoordinateOptions coordsOpts={coordinateMenu} />}
      <View style={styles.map}>
        <MapComponent ref={map} callBack={(...event) => tell(toolbar, ...event)} />
        <View style={styles.places}>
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
        <EmergencyBanner set={set.jid} toolbar={toolbar} />
        <MapChipRow visible={!coordinateMenu}>
          <Chip active={isEditing} text={t(isEditing ? 'common:labels:canEdit' : 'common:labels:readOnly')} onPress={handleToggleMode} />
          <Chip active visible={!!tracked} text={t('common:labels:tracking')} onPress={() => trackResource(toolbar, '')} />
        </MapChipRow>
        <MapToolbar toolbar={toolbar} visible={isEditing} />
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, paddingTop: TAB_BAR_HEIGHT },
  map: { flex: 1 },
  places: { position: 'absolute', top: 8, start: 8, gap: 8 },
  place: { borderRadius: 6, backgroundColor: 'rgba(60,60,60,0.85)' },
});
const PLACE_BUTTON = { svgWidth: 22, svgHeight: 22, btnStyle: styles.place };
