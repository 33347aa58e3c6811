import { useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { flashMessage } from '../core/flashMessage';
import type { ObjectEntry } from '../data/files/objectIndex';
import { selectCarousel } from '../data/files/selectors';
import { toggleSwipeMode } from '../data/files/slices';
import type { NodeId } from '../data/files/types';
import { i18n } from '../i18n';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { cover, TAB_BAR_HEIGHT } from '../ui/styles';
import { useIsThrownAway } from '../ui/useIsThrownAway';
import { Carousel, FileHeader, HEADER_KEY, SwipeLayer } from './Carousel';
import { MapToolbar } from './toolbar/MapToolbar';
import { tell } from './toolbar/modules';
import { useToolbar } from './toolbar/useToolbar';
import { WhiteboardComponent, type WhiteboardHandle } from './WhiteboardComponent';

type Properties = {
  jid: string;
  onBack: () => void;
  /** In a folder: its images by node, and where to go when another one is swiped to. */
  carouselFiles?: Record<NodeId, ObjectEntry>;
  onCarouselChange?: (node: NodeId) => void;
};

/** Whoever takes a tool wants to draw: the first stroke must not bring the next image. The touch goes on to the tool. */
const endSwiping = () => {
  if (selectCarousel(state())?.isSwipeMode) dispatch(toggleSwipeMode(false));
  return false;
};

/** An image with what people draw on it. */
export const ImageWhiteBoard = ({ jid, onBack, carouselFiles, onCarouselChange }: Properties) => {
  const object = useSelect(({ objects }) => objects.get(jid));
  const page = useRef<WhiteboardHandle>(null);
  const toolbar = useToolbar({
    type: 'whiteboard',
    jid,
    view: jid,
    injectScript: (script) => page.current?.injectScript(script),
    addIconData: (icons) => page.current?.addIconData(icons),
  });

  // Once for each image: the way back may lead over another screen that is about to leave.
  const isThrownAway = useIsThrownAway(jid);
  const isGone = !object || !!object.retracted || isThrownAway;
  const leave = useEffectEvent(() => {
    onBack();
    flashMessage(i18n.t('mobile:itemWasDeleted'));
  });
  useEffect(() => {
    if (isGone) leave();
  }, [jid, isGone]);

  if (!object) return null;
  return (
    <Carousel files={carouselFiles} onCarouselChange={onCarouselChange} onBack={onBack}>
      <View style={styles.board}>
        <WhiteboardComponent ref={page} jid={jid} callBack={(...event) => tell(toolbar, ...event)}>
          <SwipeLayer />
        </WhiteboardComponent>
        <View style={cover} pointerEvents="box-none" onStartShouldSetResponderCapture={endSwiping}>
          <MapToolbar toolbar={toolbar} />
        </View>
      </View>
      <FileHeader key={HEADER_KEY} fileName={object.name} onPressBack={onBack} />
    </Carousel>
  );
};

const styles = StyleSheet.create({ board: { flex: 1, marginTop: TAB_BAR_HEIGHT } });
