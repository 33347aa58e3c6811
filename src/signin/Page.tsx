import { useEffect, useRef, useState, type ReactNode } from 'react';
import { Animated, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { nativeDriver } from '../platform/animation';
import { LogoBlock, useIsLow } from '../ui/Logo';

const FADE_MS = 250;

type Properties = {
  /** Stands at the end of the page, which scrolls there when it changes: nobody looks for it below the edge of a small phone. */
  news?: unknown;
  children?: ReactNode;
};

/**
 * What the pages on the way into the app have in common: the logo, always at the same place, and what each of them shows below it,
 * or beside it when a phone lies on its side. That fades in, since one page may follow the other at once.
 */
export const Page = ({ news, children }: Properties) => {
  const isLow = useIsLow();
  // A browser counts the keyboard off the height, so an upright phone can seem to lie.
  const isAcross = useWindowDimensions().width >= 600 && isLow;
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => Animated.timing(opacity, { toValue: 1, duration: FADE_MS, useNativeDriver: nativeDriver }).start(), [opacity]);

  const column = useRef<ScrollView>(null);
  useEffect(() => {
    if (news) column.current?.scrollToEnd();
  }, [news]);

  return (
    <View style={[styles.page, isAcross && styles.across]}>
      {isAcross && (
        <View style={styles.beside}>
          <LogoBlock />
        </View>
      )}
      <ScrollView ref={column} keyboardShouldPersistTaps="handled" contentContainerStyle={[styles.column, isLow && styles.low]}>
        {!isAcross && <LogoBlock />}
        <Animated.View style={[styles.content, isAcross && styles.middle, { opacity }]}>{children}</Animated.View>
      </ScrollView>
    </View>
  );
};

const styles = StyleSheet.create({
  page: { flex: 1 },
  across: { flexDirection: 'row' },
  beside: { justifyContent: 'center', paddingStart: '10%' },
  column: { flexGrow: 1, alignSelf: 'center', width: '100%', maxWidth: 480, paddingHorizontal: 24, paddingTop: 72, paddingBottom: 16 },
  low: { paddingTop: 16 },
  content: { flexGrow: 1, gap: 16, paddingTop: 32 },
  middle: { justifyContent: 'center', paddingTop: 0 },
});
