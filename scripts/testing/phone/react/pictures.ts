/*
 * Tells the app how large a picture is by loading all its bytes, from a file, a data address or
 * the network, and measuring them.
 */
import { imageSize } from 'image-size';
import { readFileSync } from 'node:fs';
import { buffer } from 'node:stream/consumers';
import type { App } from '../app';
import type { Methods } from '../reactBridge';

export const pictures = ({ http }: App): Record<string, Methods> => {
  // A throw in here, as for a file that is not there, rejects the promise just as a failed request
  // does.
  const load = (address: string) =>
    new Promise<Buffer>((resolve, reject) => {
      if (address.startsWith('file:')) return resolve(readFileSync(new URL(address)));
      // What follows the first comma is read as base64.
      if (address.startsWith('data:')) return resolve(Buffer.from(address.slice(address.indexOf(',') + 1), 'base64'));
      http.ask(address, { method: 'GET', headers: {}, withCookies: true }, ({ body }) => resolve(buffer(body)), reject);
    });
  const getSize = async (address: string) => {
    const { width, height } = imageSize(await load(address));
    return { width, height };
  };
  return { ImageLoader: { getSize, getSizeWithHeaders: getSize, prefetchImage: async () => true, abortRequest: () => {} } };
};
