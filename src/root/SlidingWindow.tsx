import { useEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import {
  Animated,
  PanResponder,
  View,
  type GestureResponderHandlers,
  type LayoutChangeEvent,
  type PanResponderGestureState,
  type ViewStyle,
} from 'react-native';
import { nativeDriver } from '../platform/animation';
import { interpolate } from './slideWindow';

const SLIDE_MS = 300;
const RESIZE_MS = 100;
/** A short, quick drag decides at once. */
const FLICK = { distance: 50, speed: 0.5 };

export type SlidingPanel = {
  panHandlers: GestureResponderHandlers;
  translateY: Animated.AnimatedInterpolation<number>;
  height: number;
  isLandscape: boolean;
  /** Pulled down, or on its way down or up. */
  isOpen: boolean;
  onOpen: () => Promise<void>;
  onClose: () => Promise<void>;
  onToggle: () => Promise<void>;
};

type Props = { triggerDistance: number; style?: ViewStyle; children: (panel: SlidingPanel) => ReactNode };

/** Keeps how far the panel is pulled down, and turns drags into opening and closing. */
const createSlide = (triggerDistance: number, onChange: (isOpen: boolean) => void) => {
  const offset = new Animated.Value(0);
  let position = 0;
  let height = 0;
  let isOpen = false;
  offset.addListener(({ value }) => {
    position = value;
  });

  const goal = () => (isOpen ? height : 0);
  const slide = () =>
    new Promise<void>((done) => {
      Animated.timing(offset, { toValue: goal(), duration: SLIDE_MS, useNativeDriver: nativeDriver }).start(() => done());
    });
  const move = async (open: boolean) => {
    isOpen = open;
    if (open) onChange(true);
    await slide();
    // Until then, what lies below takes no touch: the finger that has closed the panel may still be there.
    if (!isOpen) onChange(false);
  };
  // The way from where the finger came down. A button there has the touch first, and the responder's own way begins when it takes over.
  let start = 0;
  const way = ({ moveY }: PanResponderGestureState) => (moveY ? moveY - start : 0);
  const settle = (_: unknown, gesture: PanResponderGestureState) => void move(way(gesture) > triggerDistance);
  const { panHandlers } = PanResponder.create({
    onStartShouldSetPanResponderCapture: ({ nativeEvent }) => {
      start = nativeEvent.pageY;
      return false;
    },
    onStartShouldSetPanResponder: () => true,
    onMoveShouldSetPanResponder: (_, { dy }) => Math.abs(dy) > triggerDistance,
    onPanResponderMove: (_, gesture) => {
      const { vy } = gesture;
      const dy = way(gesture);
      if (Math.abs(dy) <= FLICK.distance && Math.abs(vy) >= FLICK.speed) void move(dy > 0);
      else Animated.decay(offset, { velocity: vy, deceleration: 0.99, useNativeDriver: nativeDriver }).start();
    },
    onPanResponderRelease: settle,
    onPanResponderTerminate: settle,
  });
  /** An open panel stays open, and one on its way goes on from there: the new value has stopped it. */
  const resize = (next: number) => {
    offset.setValue(interpolate(position, [0, height], [0, next]));
    height = next;
    if (position !== goal()) void slide();
  };
  return {
    offset,
    resize,
    props: { panHandlers, onOpen: () => move(true), onClose: () => move(false), onToggle: () => move(!isOpen) },
  };
};

/** Measures its area, and lets a panel above it be pulled down. */
export const SlidingWindow = ({ triggerDistance, style, children }: Props) => {
  const [size, setSize] = useState({ width: 0, height: 0, isLandscape: false });
  const [isOpen, setOpen] = useState(false);
  const [{ offset, resize, props }] = useState(() => createSlide(triggerDistance, setOpen));

  const measuring = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(measuring.current), []);

  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout;
    clearTimeout(measuring.current);
    measuring.current = setTimeout(() => {
      resize(height);
      setSize({ width, height, isLandscape: width > height });
    }, RESIZE_MS);
  };
  const translateY = useMemo(
    () => offset.interpolate({ inputRange: [0, size.height || 1], outputRange: [0, size.height], extrapolate: 'clamp' }),
    [offset, size.height],
  );

  return (
    <View style={style} onLayout={onLayout}>
      {children({ ...props, translateY, height: size.height, isLandscape: size.isLandscape, isOpen })}
    </View>
  );
};
