import { View } from 'react-native';
import { OFFLINE, ONLINE } from '../core/colors';
import { i18n } from '../i18n';
import { FontIcon } from './FontIcon';

const COLORS: Record<string, string | undefined> = { online: ONLINE, available: ONLINE, unavailable: OFFLINE };

/** The dot beside a person: filled while one of the person's devices is connected. */
export const presenceIcon = (presence = 'offline') => {
  const name = presence.toLowerCase();
  const color = COLORS[name];
  return (
    <View role="img" aria-label={i18n.t(`common:labels:${name}`)}>
      <FontIcon library="MaterialCommunityIcons" name={color ? 'circle' : 'circle-outline'} size={24} color={color ?? OFFLINE} />
    </View>
  );
};
