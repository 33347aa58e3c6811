import { pickedAddress } from './browserFiles';
import type { PickedFile } from './pickerTypes';

export type { PickedFile } from './pickerTypes';

const ask = (accept: string) =>
  new Promise<PickedFile | undefined>((resolve, reject) => {
    // Too long after a press a browser opens nothing, and tells nobody.
    if (navigator.userActivation?.isActive === false) reject(new Error('Only a press can open the picker'));
    const input = Object.assign(document.createElement('input'), { type: 'file', accept });
    input.oncancel = () => resolve(undefined);
    input.onchange = () => {
      const [file] = input.files ?? [];
      resolve(file && { uri: pickedAddress(file), name: file.name, type: file.type, size: file.size });
    };
    input.click();
  });

/** Asks for a file of the device; nothing when the user wants none. */
export const pickDocument = (imagesOnly = false): Promise<PickedFile | undefined> => ask(imagesOnly ? 'image/*' : '');

/** Asks for a photo or a film of the device's library. */
export const pickFromLibrary = (): Promise<PickedFile | undefined> => ask('image/*,video/*');
