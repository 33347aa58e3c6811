import { AppState } from '../platform/appState';
import { pickDocument, pickFromLibrary, type PickedFile } from '../platform/picker';
import { requestMediaPermission } from './mediaPermission';

const returnFromSettings = () =>
  new Promise<void>((resolve) => {
    const listener = AppState.add((now) => {
      if (now !== 'active') return;
      listener.remove();
      resolve();
    });
  });

const isAllowed = async (isWanted: () => boolean) => {
  let answer = await requestMediaPermission();
  while (answer === 'settings' && isWanted()) {
    await returnFromSettings();
    if (isWanted()) answer = await requestMediaPermission();
  }
  return answer === 'granted' && isWanted();
};

/** The file that somebody picks from the documents or the library of the device; nothing when they may not, or want none. */
export const pickFile = async (picker: string | undefined, isWanted: () => boolean): Promise<PickedFile | undefined> => {
  if (!(await isAllowed(isWanted))) return undefined;
  if (picker === 'documents') return pickDocument();
  // Whatever keeps the library from opening ends like a press on "cancel".
  if (picker === 'cameraLibrary') return pickFromLibrary().catch(() => undefined);
  throw new Error('The route names no picker');
};
