/**
 * Names the values that the camera settings can take; the resolutions are strings, not numbers.
 */
export const FLASH_ON = 'on';
export const FLASH_OFF = 'off';
export const FLASH_AUTO = 'auto';

export const IMAGE = 'image';
export const VIDEO = 'video';

export const CameraPosition = { BACK: 'back', FRONT: 'front' } as const;
export const CameraResolution = { P480: '480', P720: '720', P1080: '1080', P2160: '2160' } as const;
