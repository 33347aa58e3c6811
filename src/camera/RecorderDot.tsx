/*
 * Draws a dot whose opacity loops while active and otherwise settles at full.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { QM_ERROR } from '../core/colors';
import { nativeDriver } from '../platform/animation';

const BLINK_MS = 500;
const CALM_MS = 1000;

/** Red and blinking while something is recorded, white and still while it rests. */
export const RecorderDot = ({ active = true }: { active?: boolean }) => {
  // Created once and kept, so a change of state fades on from the present opacity.
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const fade = (toValue: number, duration = BLINK_MS) => Animated.timing(opacity, { toValue, duration, useNativeDriver: nativeDriver });
    // One blink takes 500 ms out and 500 ms in.
    const change = active ? Animated.loop(Animated.sequence([fade(0), fade(1)])) : fade(1, CALM_MS);
    change.start();
    // Ends the old animation before the next starts on the same value, and also at unmount, since
    // the loop has no end.
    return () => change.stop();
  }, [active, opacity]);
  return <Animated.View style={[styles.dot, active && styles.active, { opacity }]} />;
};

const styles = StyleSheet.create({
  dot: { width: 14, height: 14, borderRadius: 7, backgroundColor: '#fff' },
  active: { backgroundColor: QM_ERROR },
});
