import { Children, isValidElement, useEffect, useEffectEvent, useRef, useState, type ReactElement, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { PanResponder, StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { handleViewFile } from '../data/files/actions';
import { QM_WHITEBOARD } from '../data/files/objectTypes';
import type { ObjectEntry } from '../data/files/objectIndex';
import { selectCarousel } from '../data/files/selectors';
import { clearCarousel, navigateNextCarousel, navigatePrevCarousel, toggleSwipeMode } from '../data/files/slices';
import type { NodeId } from '../data/files/types';
import { FileIcons } from '../icons/files';
import { MiddleText } from '../platform/middleText';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { BackArrow } from '../ui/BackArrow';
import { IconButton } from '../ui/IconButton';
import { centeredRow, cover, font, fullWidth, TAB_BAR_HEIGHT } from '../ui/styles';

/** Of the child that is a screen's own title bar. */
export const HEADER_KEY = 'HEADER_KEY';

type HeaderProps = { fileName?: string; showSwipe?: boolean; isSwipeMode?: boolean; onPressSwipe?: () => void; onPressBack: () => void };

/** The title of an image, over its upper edge. */
export const FileHeader = ({ fileName, showSwipe, isSwipeMode, onPressSwipe, onPressBack }: HeaderProps) => {
  const { t } = useTranslation();
  return (
    <View style={styles.header}>
      <BackArrow onPress={onPressBack} />
      <View style={[styles.title, showSwipe && styles.middle]}>
        <MiddleText role="heading" style={styles.name}>
          {fileName || ' '}
        </MiddleText>
      </View>
      {showSwipe && (
        <IconButton
          accessibilityLabel={t('wb:swipeThrough')}
          aria-pressed={isSwipeMode}
          svgFunction={FileIcons.swipeFinger(isSwipeMode)}
          svgWidth={30}
          svgHeight={36}
          onPress={onPressSwipe}
        />
      )}
    </View>
  );
};

/**
 * A quick stroke to the side, in points and milliseconds. A busy phone tells of the whole stroke at once, and the gesture knows no speed
 * of its first piece.
 */
const isSwipe = ({ vx, dx, dy }: { vx: number; dx: number; dy: number }, time: number) =>
  Math.max(Math.abs(vx), Math.abs(dx) / time) > 0.5 && Math.abs(dx) > 20 && Math.abs(dy) < 10;
const isTap = ({ dx, dy }: { dx: number; dy: number }) => Math.hypot(dx, dy) < 5;

/** Takes every touch. Each gesture steps once at most; a tap puts the layer away, and the image can be touched. */
const createGestures = () => {
  let hasSwiped = false;
  let began = 0;
  const always = () => true;
  return PanResponder.create({
    onStartShouldSetPanResponder: always,
    onStartShouldSetPanResponderCapture: always,
    onMoveShouldSetPanResponder: always,
    onMoveShouldSetPanResponderCapture: always,
    onPanResponderGrant: ({ nativeEvent }) => void (began = nativeEvent.timestamp),
    onPanResponderMove: ({ nativeEvent }, gesture) => {
      const index = selectCarousel(state())?.index;
      if (index === undefined || hasSwiped || !isSwipe(gesture, nativeEvent.timestamp - began)) return;
      hasSwiped = true;
      dispatch(gesture.dx > 0 ? navigatePrevCarousel(index) : navigateNextCarousel(index));
    },
    onPanResponderRelease: (_, gesture) => {
      if (!hasSwiped && isTap(gesture)) dispatch(toggleSwipeMode(false));
      hasSwiped = false;
    },
  });
};

/** Lies over the image, below the tools: until somebody taps, a touch is a step to another one. */
export const SwipeLayer = () => {
  const isSwiping = useSelect((now) => !!selectCarousel(now)?.isSwipeMode);
  const [gestures] = useState(createGestures);
  return isSwiping && <View style={cover} {...gestures.panHandlers} />;
};

type Properties = {
  /** Node → whiteboard, of those that can be stepped through. */
  files?: Record<NodeId, ObjectEntry>;
  onCarouselChange?: (node: NodeId) => void;
  onBack: () => void;
  children: ReactNode;
};

/** Lets the images of a folder be swiped through. Opened from elsewhere, an image stands for itself. */
export const Carousel = ({ files = {}, onCarouselChange, onBack, children }: Properties) => {
  const carousel = useSelect(selectCarousel);
  const file = carousel ? files[carousel.files[carousel.index]] : undefined;

  const last = useRef(carousel?.index);
  const show = useEffectEvent(() => {
    if (file?.type !== QM_WHITEBOARD) return;
    onCarouselChange?.(file.nodeId);
    dispatch(handleViewFile(file.owner, file.nodeId));
  });
  const index = carousel?.index;
  useEffect(() => {
    if (last.current !== undefined && index !== undefined && index !== last.current) show();
    last.current = index;
  }, [index]);
  useEffect(() => () => void dispatch(clearCarousel()), []);

  if (!carousel) return <View style={styles.screen}>{children}</View>;
  const isHeader = (child: ReactNode) => isValidElement(child) && String((child as ReactElement).key).endsWith(HEADER_KEY);
  return (
    <View style={styles.screen}>
      {Children.toArray(children).filter((child) => !isHeader(child))}
      <FileHeader
        fileName={file?.name}
        showSwipe
        isSwipeMode={carousel.isSwipeMode}
        onPressSwipe={() => dispatch(toggleSwipeMode())}
        onPressBack={onBack}
      />
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: {
    ...fullWidth,
    ...centeredRow,
    top: TAB_BAR_HEIGHT,
    minHeight: 50,
    gap: 10,
    paddingHorizontal: 6,
    backgroundColor: 'rgba(0,0,0,0.75)',
  },
  title: { flex: 1 },
  middle: { alignItems: 'center' },
  name: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 18 },
});
