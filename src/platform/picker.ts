import { getDocumentAsync } from 'expo-document-picker';
import { launchImageLibraryAsync } from 'expo-image-picker';
import type { PickedFile } from './pickerTypes';

export type { PickedFile } from './pickerTypes';

/** Asks for a file of the device; nothing when the user wants none. */
export const pickDocument = async (imagesOnly = false): Promise<PickedFile | undefined> => {
  const { assets } = await getDocumentAsync({ type: imagesOnly ? 'image/*' : '*/*', copyToCacheDirectory: false });
  const [file] = assets ?? [];
  return file && { uri: file.uri, name: file.name, type: file.mimeType, size: file.size };
};

/** Asks for a photo or a film of the device's library, which hands out copies. The system's newer picker takes the place out of them. */
export const pickFromLibrary = async (): Promise<PickedFile | undefined> => {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images', 'videos'], quality: 1, legacy: true });
  const [file] = assets ?? [];
  return file && { uri: file.uri, name: file.fileName ?? undefined, type: file.mimeType, size: file.fileSize, isTempFile: true };
};
