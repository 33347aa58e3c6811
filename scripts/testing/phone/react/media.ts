import type { App } from '../app';
import type { Methods } from '../reactBridge';

/** Live video and the way of its sound. Nothing is sent yet. */
export const media = ({ device }: App): Record<string, Methods> => ({
  WebRTCModule: { addListener: () => {}, removeListeners: () => {} },
  InCallManager: {
    start: () => void (device.isInCall = true),
    stop: () => void (device.isInCall = false),
    chooseAudioRoute: async () => ({}),
    addListener: () => {},
    removeListeners: () => {},
  },
});
