import { OFFLINE, ONLINE } from '../core/colors';
import { FontIcon } from './FontIcon';

const COLORS: Record<string, string | undefined> = { online: ONLINE, available: ONLINE, unavailable: OFFLINE };

/** The dot beside a person: filled while one of the person's devices is connected. */
export const presenceIcon = (presence = '') => {
  const color = COLORS[presence.toLowerCase()];
  return <FontIcon library="MaterialCommunityIcons" name={color ? 'circle' : 'circle-outline'} size={24} color={color ?? OFFLINE} />;
};
