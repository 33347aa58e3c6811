import { fromUint8Array } from 'js-base64';
import { sameLogin } from '../../core/loginNumber';
import { LocalDatabase } from '../../net/database';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchBytes } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { CrashReporter } from '../../platform/crash';
import { dispatch, state } from '../../store/access';
import { getWhiteboard } from '../drawings/actions';
import type { WhiteboardRecord } from '../drawings/slices';

/** Whatever kind of picture it is: who shows it looks at its bytes. */
const PREFIX = 'data:img/jpg;base64,';

type WhiteboardImage = {
  width?: number;
  height?: number;
  extent?: WhiteboardRecord['extent'];
  layers?: WhiteboardRecord['imageLayers'];
  url: string;
};
type CachedImage<P> = P & { imageBase64: string };

const running = new Map<string, Promise<any>>();

/** Who asks for the same thing meanwhile shares the answer: a list shows one icon in many rows. */
const shared = <T>(key: string, work: () => Promise<T>): Promise<T> => {
  const known = running.get(key);
  if (known) return known;
  const started = work().finally(() => running.delete(key));
  running.set(key, started);
  return started;
};

/** A picture that was kept, with what was kept beside it. */
export const getImage = <P = object>(key: string): Promise<CachedImage<P> | undefined> =>
  shared(`get ${key}`, async () => {
    const row = await LocalDatabase.getTable('whiteboards')
      .get(key)
      .catch(() => undefined);
    return row && { ...row.properties, imageBase64: row.file };
  });

/** Fetches a picture of the server and keeps it for good. */
export const cacheImage = (key: string, url: string, properties?: object): Promise<string> =>
  shared(`fetch ${key}_${url}`, async () => {
    const current = sameLogin();
    const image = PREFIX + fromUint8Array(await fetchBytes(encodeURI(url)));
    // The database may belong to somebody else by now.
    if (current()) LocalDatabase.getTable('whiteboards').set(key, image, properties).catch(CrashReporter.report);
    return image;
  });

/** The picture as a data URL. The same tag and name give the picture that was kept, whatever the address says now. */
export const getCachedImage = async (tag: string, name: string, url: string, fetch = true): Promise<string> => {
  const key = `${tag}_${name}`;
  const kept = await getImage(key);
  if (kept) return kept.imageBase64;
  if (!fetch) throw new Error('Could not get image');
  return cacheImage(key, url);
};

/** The picture on which people draw, and its measures. */
export const getCachedWhiteboard = async (jid: string): Promise<CachedImage<WhiteboardImage>> => {
  const kept = await getImage<WhiteboardImage>(jid);
  if (kept && state().whiteboards[jid]) return kept;
  if (state().whiteboards[jid]?.node === undefined) await dispatch(getWhiteboard(jid));
  const whiteboard = state().whiteboards[jid];
  if (!whiteboard?.imageUrl) throw new Error('This whiteboard has no picture');
  const { imageWidth: width, imageHeight: height, extent, imageLayers: layers, imageUrl: url } = whiteboard;
  const properties = { width, height, extent, layers, url };
  const imageBase64 = kept?.imageBase64 ?? (await cacheImage(jid, buildEndpoint(ApiEndpoints.OBJECT_PREFIX + url), properties));
  return { ...properties, imageBase64 };
};
