import { Image } from 'react-native';
import { SvgUri } from 'react-native-svg';
import type { RemoteIconProps } from './remoteIconTypes';

const isSvg = (url: string) => /^[^?#]*\.svg([?#]|$)/i.test(url);

/** A picture from somewhere else, scaled to fit. The system's own image view cannot draw SVG. */
export const RemoteIcon = ({ url, size, onError }: RemoteIconProps) =>
  isSvg(url) ? (
    <SvgUri uri={url} width={size} height={size} onError={onError} />
  ) : (
    <Image source={{ uri: url }} resizeMode="contain" onError={onError} style={{ width: size, height: size }} />
  );
