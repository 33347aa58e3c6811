import { StyleSheet, View } from 'react-native';
import { OFFLINE, ONLINE } from '../core/colors';
import { i18n } from '../i18n';

const COLORS: Record<string, string | undefined> = { online: ONLINE, available: ONLINE, unavailable: OFFLINE };

/** The dot beside a person: filled while one of the person's devices is connected. */
export const presenceIcon = (presence = 'offline') => {
  const name = presence.toLowerCase();
  const color = COLORS[name];
  return (
    <View
      role="img"
      aria-label={i18n.t(`common:labels:${name}`)}
      style={[styles.dot, color && { borderColor: color, backgroundColor: color }]}
    />
  );
};

const styles = StyleSheet.create({ dot: { width: 20, height: 20, margin: 2, borderWidth: 2, borderRadius: 10, borderColor: OFFLINE } });
