import { useEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { Animated, PanResponder, View, type GestureResponderHandlers, type LayoutChangeEvent, type ViewStyle } from 'react-native';
import { debounce } from '../app/utils';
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
  onOpen: () => Promise<void>;
  onClose: () => Promise<void>;
  onToggle: () => Promise<void>;
};

type Props = { triggerDistance: number; style?: ViewStyle; children: (panel: SlidingPanel) => ReactNode };

/** Measures its area, and keeps how far the panel above it is pulled down. */
export const SlidingWindow = ({ triggerDistance, style, children }: Props) => {
  const [size, setSize] = useState({ width: 0, height: 0, isLandscape: false });
  const [offset] = useState(() => new Animated.Value(0));
  const now = useRef({ offset: 0, height: 0, open: false });

  useEffect(() => {
    const id = offset.addListener(({ value }) => {
      now.current.offset = value;
    });
    return () => offset.removeListener(id);
  }, [offset]);

  const moves = useMemo(() => {
    const slideTo = (toValue: number) =>
      new Promise<void>((done) => {
        Animated.timing(offset, { toValue, duration: SLIDE_MS, useNativeDriver: nativeDriver }).start(() => done());
      });
    const onOpen = () => {
      now.current.open = true;
      return slideTo(now.current.height);
    };
    const onClose = () => {
      now.current.open = false;
      return slideTo(0);
    };
    return { onOpen, onClose, onToggle: () => (now.current.open ? onClose() : onOpen()) };
  }, [offset]);

  const panHandlers = useMemo(() => {
    const settle = (dy: number) => void (dy > triggerDistance ? moves.onOpen() : moves.onClose());
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: (_, { dy }) => Math.abs(dy) > triggerDistance,
      onPanResponderMove: (_, { dy, vy }) => {
        if (Math.abs(dy) <= FLICK.distance && Math.abs(vy) >= FLICK.speed) void (dy > 0 ? moves.onOpen() : moves.onClose());
        else Animated.decay(offset, { velocity: vy, deceleration: 0.99, useNativeDriver: nativeDriver }).start();
      },
      onPanResponderRelease: (_, { dy }) => settle(dy),
      onPanResponderTerminate: (_, { dy }) => settle(dy),
    }).panHandlers;
  }, [moves, offset, triggerDistance]);

  const resize = useMemo(
    () =>
      debounce((width: number, height: number) => {
        offset.setValue(interpolate(now.current.offset, [0, now.current.height], [0, height]));
        now.current.height = height;
        setSize({ width, height, isLandscape: width > height });
      }, RESIZE_MS),
    [offset],
  );
  useEffect(() => () => resize.cancel(), [resize]);

  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => resize(layout.width, layout.height);
  const translateY = useMemo(
    () => offset.interpolate({ inputRange: [0, size.height || 1], outputRange: [0, size.height], extrapolate: 'clamp' }),
    [offset, size.height],
  );

  return (
    <View style={style} onLayout={onLayout}>
      {children({ panHandlers, translateY, ...moves, height: size.height, isLandscape: size.isLandscape })}
    </View>
  );
};
