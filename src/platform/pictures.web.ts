/*
 * Measures pictures and redraws them as JPEG in a browser. The picture's address is turned into a
 * URL that lives only as long as the work on it. For a redrawing the size is read first, measure
 * makes a plan from it, a worker paints by that plan, and the resulting blob is written to the
 * target address.
 */
import { Files } from './files';
import { measure, type Redrawing, type Size } from './pictureTypes';

export type { Redrawing, Size } from './pictureTypes';

const withUrl = async <T>(address: string, work: (url: string) => Promise<T>) => {
  const url = await Files.toUrl(address);
  try {
    // Without this await the URL would be released while the work still loads from it.
    return await work(url);
  } finally {
    Files.releaseUrl(url);
  }
};

const sizeOf = async (url: string): Promise<Size> => {
  const picture = new Image();
  await new Promise((loaded, failed) => Object.assign(picture, { onload: loaded, onerror: failed, src: url }));
  return { width: picture.naturalWidth, height: picture.naturalHeight };
};

export const pictureSize = (address: string): Promise<Size> => withUrl(address, sizeOf);

/** A script of its own, because a large picture takes seconds and the screen must not stand still meanwhile. */
const painter = `
  const paint = async ({ url, turn, left, top, width, height, size }) => {
    const picture = await createImageBitmap(await (await fetch(url)).blob());
    const canvas = new OffscreenCanvas(size.width, size.height);
    const context = canvas.getContext('2d');
    // JPEG knows no transparency: it would turn black.
    context.fillStyle = 'white';
    context.fillRect(0, 0, size.width, size.height);
    context.imageSmoothingQuality = 'high';
    context.scale(size.width / width, size.height / height);
    context.translate(-left, -top);
    const middle = [picture.width / 2, picture.height / 2];
    context.translate(...(turn % 180 ? middle.toReversed() : middle));
    context.rotate((turn * Math.PI) / 180);
    context.drawImage(picture, -middle[0], -middle[1]);
    return canvas.convertToBlob({ type: 'image/jpeg', quality: 1 });
  };
  onmessage = ({ data }) => paint(data).then(postMessage, (error) => postMessage(String(error)));
`;

const paint = async (plan: object) => {
  const script = URL.createObjectURL(new Blob([painter], { type: 'text/javascript' }));
  const worker = new Worker(script);
  try {
    return await new Promise<Blob>((resolve, reject) => {
      // The painter posts a Blob when it succeeds and the error as a string when it fails, so the
      // type of the answer decides.
      worker.onmessage = ({ data }) => (data instanceof Blob ? resolve(data) : reject(new Error(data)));
      worker.onerror = ({ message }) => reject(new Error(message));
      worker.postMessage(plan);
    });
  } finally {
    // Each picture gets its own worker, which would otherwise go on living after its answer or
    // error.
    worker.terminate();
    URL.revokeObjectURL(script);
  }
};

/** Writes a picture as a JPEG file: upright, turned and cut, and without what a camera has written into it. */
export const redrawPicture = (from: string, to: string, { turn = 0, ...redrawing }: Redrawing = {}): Promise<Size> =>
  withUrl(from, async (url) => {
    const { width, height } = await sizeOf(url);
    // The crop's shares refer to the turned picture, so a quarter turn swaps the sides first: 4000
    // × 3000 turned by 90 is measured as 3000 × 4000, and with longest 2000 the result is 1500 ×
    // 2000.
    const plan = measure(turn % 180 ? { width: height, height: width } : { width, height }, redrawing);
    await Files.write(to, await paint({ url, turn, ...plan }));
    return plan.size;
  });
