import { Image } from 'react-native';
import type { RemoteIconProps } from './remoteIconTypes';

/** A picture from somewhere else, scaled to fit. Drawn as an image, an SVG can neither run scripts nor load anything. */
export const RemoteIcon = ({ url, size, onError }: RemoteIconProps) => (
  <Image source={{ uri: url }} resizeMode="contain" onError={onError} style={{ width: size, height: size }} />
);
