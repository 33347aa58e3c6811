import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SelectedFeature } from '../data/drawings/pageContract';
import { setActiveWhiteBoard } from '../data/drawings/slices';
import { QM_WHITEBOARD } from '../data/files/objectTypes';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { dispatch, state } from '../store/access';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { MapComponent, type MapHandle } from './MapComponent';
import { pageCall } from './pages';

/** Opens the image whose marker has been tapped. */
const openImage = (features: SelectedFeature[]) => {
  const image = features.find(({ id }) => state().objects.get(id)?.type === QM_WHITEBOARD);
  if (!image) return;
  dispatch(setActiveWhiteBoard(image.id));
  dispatch(setRoute(ROUTES.imageWhiteboard));
};

/** The map of the active set. */
export const MapTab = () => {
  const map = useRef<MapHandle>(null);
  const onEvent = (name: string, value: unknown) => {
    if (name === 'loaded') map.current?.injectScript(pageCall('setTool', 'select'));
    if (name === 'handleSelection') openImage(value as SelectedFeature[]);
  };
  return (
    <View style={styles.screen}>
      <MapComponent ref={map} callBack={onEvent} />
    </View>
  );
};

const styles = StyleSheet.create({ screen: { flex: 1, paddingTop: TAB_BAR_HEIGHT } });
