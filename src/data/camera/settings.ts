/*
 * Keeps the camera settings in one slice of the store, together with the action creators that
 * change them. A setter sends a payload with just its own field, and the reducer lays that over
 * the current settings. Hydrating replaces them as a whole, and CLEAR_STATE brings back the start
 * values.
 */
import { slice } from '../../store/slice';
import { CameraPosition, CameraResolution, FLASH_AUTO, FLASH_OFF, FLASH_ON, IMAGE, VIDEO } from './enums';

type ValueOf<T> = T[keyof T];

export type CameraSettings = {
  /** Whether videos have sound; null until the user has decided. */
  audioMode: boolean | null;
  format: any;
  flashMode: typeof FLASH_ON | typeof FLASH_OFF | typeof FLASH_AUTO;
  resolution: ValueOf<typeof CameraResolution>;
  mode: typeof IMAGE | typeof VIDEO;
  cameraPosition: ValueOf<typeof CameraPosition>;
};

const START: CameraSettings = {
  audioMode: null,
  format: null,
  flashMode: FLASH_OFF,
  resolution: CameraResolution.P2160,
  mode: IMAGE,
  cameraPosition: CameraPosition.BACK,
};

/**
 * Keyed by the name of the field, so that a setter finds its action type from the field alone.
 */
const types = {
  audioMode: 'CAMERA/SET_AUDIO_MODE',
  format: 'CAMERA/SET_FORMAT',
  flashMode: 'CAMERA/SET_FLASH_MODE',
  resolution: 'CAMERA/SET_RESOLUTION',
  mode: 'CAMERA/SET_MODE',
  cameraPosition: 'CAMERA/SET_CAMERA_POSITION',
} as const;

type CameraAction =
  { type: 'CAMERA/HYDRATE'; payload: { settings: CameraSettings } } | { type: ValueOf<typeof types>; payload: Partial<CameraSettings> };

const change = (current: CameraSettings, { payload }: { payload: Partial<CameraSettings> }) => ({ ...current, ...payload });

export const camera = slice<CameraSettings, CameraAction>(START, {
  'CAMERA/HYDRATE': (_, { payload }) => ({ ...payload.settings }),
  'CAMERA/SET_AUDIO_MODE': change,
  'CAMERA/SET_FORMAT': change,
  'CAMERA/SET_FLASH_MODE': change,
  'CAMERA/SET_RESOLUTION': change,
  'CAMERA/SET_MODE': change,
  'CAMERA/SET_CAMERA_POSITION': change,
  CLEAR_STATE: () => START,
});

/**
 * setFlashMode('on') gives type 'CAMERA/SET_FLASH_MODE' and payload { flashMode: 'on' }. The cast
 * is needed because TypeScript widens a computed key to any string.
 */
const setter =
  <F extends keyof CameraSettings>(field: F) =>
  (value: CameraSettings[F]) => ({ type: types[field], payload: { [field]: value } as Pick<CameraSettings, F> });

export const Camera = {
  // Nothing is filled in from START: a field left out here is missing afterwards.
  hydrate: (settings: CameraSettings) => ({ type: 'CAMERA/HYDRATE' as const, payload: { settings } }),
  setAudioMode: setter('audioMode'),
  setFormat: setter('format'),
  setFlashMode: setter('flashMode'),
  setResolution: setter('resolution'),
  setMode: setter('mode'),
  setCameraPosition: setter('cameraPosition'),
};
