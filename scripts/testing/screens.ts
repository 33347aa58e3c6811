// Expo's native modules are absent where components are tested, so what stands on them takes its browser half there.
// The rest of the platform folder keeps the phone's: react-native has stand-ins of its own for that.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import './browserStorage';

const folder = join(__dirname, '../../src/platform');
const files = readdirSync(folder);

for (const file of files) {
  const [, name, ending] = /^(\w+)\.(tsx?)$/.exec(file) ?? [];
  const half = `${name}.web.${ending}`;
  if (files.includes(half) && /from '(expo|react-native-(webrtc|ble|incall)|\.\/background)/.test(readFileSync(join(folder, file), 'utf8')))
    jest.doMock(join(folder, file), () => jest.requireActual(join(folder, half)));
}

// These show what only a device can. Tests find them by their names and call their properties.
jest.doMock(join(folder, 'webPage'), () => ({ WebPage: 'WebPage' }));
jest.doMock(join(folder, 'camera'), () => {
  const { createDevice } = jest.requireActual(join(folder, 'cameraTypes'));
  const devices = { back: createDevice('back', 4, true), front: createDevice('front', 4, false) };
  return { Camera: 'Camera', useCameraDevice: (position: 'back' | 'front') => devices[position] };
});
