import { ImageManipulator } from 'expo-image-manipulator';
import { Image } from 'react-native';
import { Files } from './files';
import { measure, type Redrawing, type Size } from './pictureTypes';

export type { Redrawing, Size } from './pictureTypes';

export const pictureSize = (address: string): Promise<Size> => Image.getSize(address);

/** Writes a picture as a JPEG file: upright, turned and cut, and without what a camera has written into it. */
export const redrawPicture = async (from: string, to: string, redrawing: Redrawing = {}): Promise<Size> => {
  const held: { release: () => void }[] = [];
  const hold = <T extends (typeof held)[number]>(one: T) => {
    held.push(one);
    return one;
  };
  try {
    // It stands upright as soon as it is loaded.
    const upright = hold(ImageManipulator.manipulate(from));
    if (redrawing.turn) upright.rotate(redrawing.turn);
    const turned = hold(await upright.renderAsync());
    const { left, top, width, height, size } = measure(turned, redrawing);
    const cut = hold(ImageManipulator.manipulate(turned));
    if (width !== turned.width || height !== turned.height) cut.crop({ originX: left, originY: top, width, height });
    if (size.width !== width) cut.resize(size);
    const drawn = hold(await cut.renderAsync());
    const { uri } = await drawn.saveAsync({ compress: 1 });
    await Files.move(uri, to);
    return size;
  } finally {
    // Large pictures would fill the memory long before they are collected, above all one for which there was not enough.
    held.forEach((one) => one.release());
  }
};
