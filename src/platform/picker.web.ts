import { pickedAddress } from './browserFiles';
import type { PickedFile } from './pickerTypes';

export type { PickedFile } from './pickerTypes';

const ask = (accept: string) =>
  new Promise<PickedFile | undefined>((resolve, reject) => {
    // Too long after a press a browser opens nothing, and tells nobody.
    if (navigator.userActivation?.isActive === false) return reject(new Error('Only a press can open the picker'));
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, hidden: true });
    const answer = (file?: File) => {
      input.remove();
      resolve(file && { uri: pickedAddress(file), name: file.name, type: file.type, size: file.size });
    };
    input.oncancel = () => answer();
    input.onchange = () => answer(input.files?.[0]);
    // An older Safari never tells that nothing was chosen, but whoever touches the page again has closed its chooser.
    if (!navigator.userActivation) addEventListener('pointerdown', () => answer(), { capture: true, once: true });
    // Safari forgets one that lies in no document, while its chooser is still open.
    document.body.append(input);
    input.click();
  });

/** Asks for a file of the device; nothing when the user wants none. */
export const pickDocument = (imagesOnly = false): Promise<PickedFile | undefined> => ask(imagesOnly ? 'image/*' : '');

/** Asks for a photo or a film of the device's library. */
export const pickFromLibrary = (): Promise<PickedFile | undefined> => ask('image/*,video/*');
