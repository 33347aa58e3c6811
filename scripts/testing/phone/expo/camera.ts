import type { App } from '../app';
import type { StandIn } from '../expoBridge';

export const camera = (_app: App): Record<string, StandIn> => ({
  ExpoCamera: { isModernBarcodeScannerAvailable: true, toggleRecordingAsyncAvailable: true },
});
