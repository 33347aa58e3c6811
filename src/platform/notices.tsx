/*
 * Shows one entry of the shared toast list at a time: the hook takes it from there and removes it
 * when its time is up, and the component draws the text it is given.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { directionProps } from './direction';
import { fontFace } from './fontFace';
import { toasts } from './overlays';

const SHOWN_MS = 3500;

/** The newest notice, for as long as it is to be seen. */
export const useNotice = () => {
  // New entries go to the end, so a failure that was kept comes first, and what follows it gets
  // its full time afterwards.
  const [notice] = useSyncExternalStore(toasts.watch, toasts.entries);
  const id = notice?.id;
  // It hangs on the id, so the same text told again starts a new timer.
  useEffect(() => {
    if (id === undefined) return;
    const timer = setTimeout(toasts.remove, SHOWN_MS, id);
    return () => clearTimeout(timer);
  }, [id]);
  return notice;
};

export const Notice = ({ text }: { text: string }) => (
  <View style={styles.card} {...directionProps()}>
    <Text style={styles.text}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  card: {
    maxWidth: 360,
    paddingHorizontal: 20,
    paddingVertical: 14,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: 'rgba(253, 245, 245, 0.25)',
    backgroundColor: '#2b2b2b',
  },
  text: { color: 'rgb(253, 245, 245)', ...fontFace('Lato-Regular'), fontSize: 16, lineHeight: 22, textAlign: 'center' },
});
