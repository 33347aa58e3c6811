import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { readable } from '../platform/longText';
import { toasts } from '../platform/overlays';
import { cover, font } from './styles';

const SHOWN_MS = 3500;
/** Nobody reads more in that time, and the screen below stays in sight. */
const LINES = 6;

const Notice = ({ id, text }: { id: number; text: string }) => {
  useEffect(() => {
    const timer = setTimeout(toasts.remove, SHOWN_MS, id);
    return () => clearTimeout(timer);
  }, [id]);
  return (
    <View style={styles.card}>
      <Text numberOfLines={LINES} style={styles.text}>
        {readable(text)}
      </Text>
    </View>
  );
};

/**
 * The short notices, for as long as they are to be seen, `below` what stands above the screens. What is read out is what changes in a place
 * that was there before.
 */
export const Notices = ({ below = 0 }: { below?: number }) => (
  <View role="status" aria-live="polite" pointerEvents="none" style={[styles.place, { top: below }]}>
    {useSyncExternalStore(toasts.watch, toasts.entries).map(({ id, value }) => (
      <Notice key={id} id={id} text={value} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  /** Below the tab bar, and above the buttons of a question. */
  place: { ...cover, zIndex: 2000, alignItems: 'center', gap: 8, paddingHorizontal: 24, paddingTop: 92 },
  card: {
    maxWidth: 360,
    paddingHorizontal: 20,
    paddingVertical: 14,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: 'rgba(253, 245, 245, 0.25)',
    backgroundColor: '#2b2b2b',
  },
  text: { color: 'rgb(253, 245, 245)', ...font.REGULAR, fontSize: 16, lineHeight: 22, textAlign: 'center' },
});
