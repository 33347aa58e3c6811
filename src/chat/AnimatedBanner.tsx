import { useEffect, useImperativeHandle, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, PanResponder, Pressable, StyleSheet, Text } from 'react-native';
import { nativeDriver } from '../platform/animation';
import { font, fullWidth, MOVING_RETENTION, TAB_BAR_HEIGHT } from '../ui/styles';
import { useTalkSide } from '../ui/talkButton';
import { useIsAcross } from '../ui/useIsAcross';

const SHOWN_MS = 2500;
/** Further than a tap moves a finger. */
const DRAG = 20;

export type BannerHandle = {
  /** Shows it for a moment, unless it is there already. */
  toggleBanner: () => void;
  /** What it tells of is in view. */
  handleEndReached: () => void;
};

const createBanner = (changed: (isOpen: boolean) => void) => {
  const dragY = new Animated.Value(0);
  let isOpen = false;
  let timer: ReturnType<typeof setTimeout>;
  const move = (toValue: number) => Animated.spring(dragY, { toValue, useNativeDriver: nativeDriver }).start();
  const close = () => {
    clearTimeout(timer);
    if (!isOpen) return;
    isOpen = false;
    changed(false);
    move(0);
  };
  const show = () => {
    isOpen = true;
    changed(true);
    move(TAB_BAR_HEIGHT);
  };
  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponderCapture: (_, { dy }) => Math.abs(dy) > DRAG,
    onPanResponderMove: (_, { dy }) => dragY.setValue(TAB_BAR_HEIGHT + dy),
    onPanResponderRelease: close,
    onPanResponderTerminate: close,
  });
  return {
    panHandlers,
    close,
    open: () => {
      if (isOpen) return;
      show();
      timer = setTimeout(close, SHOWN_MS);
    },
    stay: () => {
      clearTimeout(timer);
      show();
    },
    offset: dragY.interpolate({ inputRange: [0, TAB_BAR_HEIGHT], outputRange: [0, TAB_BAR_HEIGHT], extrapolateRight: 'clamp' }),
    opacity: dragY.interpolate({ inputRange: [0, TAB_BAR_HEIGHT], outputRange: [0, 1], extrapolate: 'clamp' }),
  };
};

type Properties = {
  ref: Ref<BannerHandle>;
  /** A message that has not been in view yet, however far one scrolls: until then the banner stays. */
  late?: string;
  onPress: () => void;
};

/** Tells whoever reads elsewhere that something new has come. A tap leads there. */
export const AnimatedBanner = ({ ref, late, onPress }: Properties) => {
  const { t } = useTranslation();
  // Across, the list is so low that a whole strip would hide most of what somebody reads.
  const isAcross = useIsAcross();
  const end = useTalkSide();
  const [isOpen, setOpen] = useState(false);
  const [{ panHandlers, open, stay, close, offset, opacity }] = useState(() => createBanner(setOpen));
  useImperativeHandle(ref, () => ({ toggleBanner: open, handleEndReached: () => !late && close() }), [open, close, late]);
  useEffect(() => {
    if (late) stay();
    return close;
  }, [close, late, stay]);

  const press = () => {
    close();
    onPress();
  };
  return (
    <Animated.View
      {...panHandlers}
      pointerEvents={isOpen ? 'auto' : 'none'}
      aria-hidden={!isOpen}
      style={[styles.strip, isAcross && { start: 'auto', end }, { opacity, transform: [{ translateY: offset }] }]}
    >
      <Pressable role="button" disabled={!isOpen} onPress={press} pressRetentionOffset={MOVING_RETENTION} style={styles.press}>
        <Text style={styles.text}>{t('mobile:newMessages')}</Text>
      </Pressable>
    </Animated.View>
  );
};

const styles = StyleSheet.create({
  strip: { ...fullWidth, top: -TAB_BAR_HEIGHT, zIndex: 1, height: TAB_BAR_HEIGHT, backgroundColor: 'red' },
  press: { flex: 1, paddingHorizontal: 15, alignItems: 'center', justifyContent: 'center' },
  text: { color: '#fff', ...font.BOLD, fontSize: 18 },
});
