import { useEffect, useState, type ReactNode } from 'react';
import { Animated, ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { nativeDriver } from '../platform/animation';
import { LogoBlock } from '../ui/Logo';

const FADE_MS = 250;
/** Below this height the logo must not push everything else off the screen. */
const SHORT = 600;

/**
 * What the pages on the way into the app have in common: the logo, always at the same place, and what each of them shows below it.
 * That fades in, since one page may follow the other at once.
 */
export const Page = ({ children }: { children?: ReactNode }) => {
  const isShort = useWindowDimensions().height < SHORT;
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => Animated.timing(opacity, { toValue: 1, duration: FADE_MS, useNativeDriver: nativeDriver }).start(), [opacity]);

  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={[styles.page, isShort && styles.short]}>
      <LogoBlock {...(isShort && { size: 64, nameSize: 28 })} />
      <Animated.View style={[styles.content, { opacity }]}>{children}</Animated.View>
    </ScrollView>
  );
};

const styles = StyleSheet.create({
  page: { flexGrow: 1, alignSelf: 'center', width: '100%', maxWidth: 480, paddingHorizontal: 24, paddingTop: 72, paddingBottom: 16 },
  short: { paddingTop: 16 },
  content: { flexGrow: 1, gap: 16, paddingTop: 32 },
});
