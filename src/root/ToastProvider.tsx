/*
 * Shows one message in a pill that lets touches through, for 1500 + 2000 + 1500 = 5000 ms, and
 * then dispatches false to clear it.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { displayToastMsg } from '../data/view/slices';
import { nativeDriver } from '../platform/animation';
import { dispatch } from '../store/access';
import { font, fullWidth } from '../ui/styles';

const FADE_MS = 1500;
const HOLD_MS = 2000;

/** Fades a notice in and out, then clears it from the store. */
export const ToastProvider = ({ msg }: { msg: string }) => {
  const [opacity] = useState(() => new Animated.Value(0));

  useEffect(() => {
    const fade = (toValue: number) => Animated.timing(opacity, { toValue, duration: FADE_MS, useNativeDriver: nativeDriver });
    const show = Animated.sequence([fade(1), Animated.delay(HOLD_MS), fade(0)]);
    // A stopped animation reports finished as false. Without that check, a toast unmounted because
    // a newer text replaced it would clear that newer text.
    show.start(({ finished }) => finished && dispatch(displayToastMsg(false)));
    return () => show.stop();
  }, [opacity]);

  return (
    <View style={styles.place} pointerEvents="none">
      <Animated.View style={[styles.pill, { opacity }]}>
        <Text style={styles.text} accessibilityLiveRegion="polite">
          {msg}
        </Text>
      </Animated.View>
    </View>
  );
};

/**
 * Among its siblings in Quelm.tsx, 1001 puts the toast above the modal at 1000 and an alert at
 * 999.
 */
const styles = StyleSheet.create({
  place: { ...fullWidth, top: '50%', alignItems: 'center', zIndex: 1001 },
  pill: { backgroundColor: 'rgba(100,100,100,0.7)', padding: 10, borderRadius: 99 },
  text: { color: '#fff', fontSize: 18, ...font.REGULAR },
});
