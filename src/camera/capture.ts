import { IMAGE, VIDEO } from '../data/camera/enums';
import { myLocation } from '../data/sets/workspaceSelectors';
import type { Photo, Video } from '../platform/camera';
import { state } from '../store/access';
import { createHeld } from '../ui/media/held';

/** What the camera hands on. A photo knows where it was taken, if I knew it at that moment. */
type PhotoCapture = Photo & { uri: string; mode: typeof IMAGE; latitude?: number; longitude?: number };
type VideoCapture = Video & { uri: string; mode: typeof VIDEO };
export type Capture = PhotoCapture | VideoCapture;

const myPlace = () => {
  const { lat = 0, lon = 0 } = myLocation(state()) ?? {};
  return lat && lon && Math.abs(lat) <= 90 && Math.abs(lon) <= 180 ? { latitude: lat, longitude: lon } : {};
};

export const photoCapture = (photo: Photo): PhotoCapture => {
  const uri = /^(file|content):\/\//.test(photo.path) ? photo.path : `file://${photo.path}`;
  return { ...photo, uri, mode: IMAGE, ...myPlace() };
};
export const videoCapture = (video: Video): VideoCapture => ({ ...video, uri: video.path, mode: VIDEO });

const held = { [IMAGE]: createHeld<Capture>(), [VIDEO]: createHeld<Capture>() };
/** What has been neither sent nor thrown away: something more urgent may close the camera at any moment. */
export const heldCaptures = {
  keep: (owner: string, capture: Capture) => held[capture.mode].keep(owner, capture),
  find: (films: boolean) => (films ? held[VIDEO].find() : undefined) ?? held[IMAGE].find(),
  drop: (capture: Capture) => held[capture.mode].drop(capture),
};
