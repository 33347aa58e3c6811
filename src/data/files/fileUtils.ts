import { DOMParser } from '../../core/xml';
import { Files } from '../../platform/files';
import { BackendFilePreProcessing } from '../account/capabilities';
import * as types from './objectTypes';
import { unZip } from './zip';

/** A file on this device that somebody has picked, captured or recorded. */
export type LocalFile = {
  uri: string;
  name?: string;
  /** Some pickers name a file here instead. */
  fileName?: string;
  /** Its MIME type; may be empty. */
  type?: string;
  size?: number;
};

export const FileFormat = { KML: 'kml', KMZ: 'kmz' } as const;
type Format = (typeof FileFormat)[keyof typeof FileFormat];

/** Larger files are not looked into. */
const MOST_READ = 10_000_000;
const isSmall = ({ size = 0 }: LocalFile) => size <= MOST_READ;
const isPicture = ({ type }: LocalFile) => types.WhiteboardBaseTypes.has(type);

/**
 * The same record is asked about several times on its way to the server. Each answer lives as long as the record; one that could not
 * be found is looked for again.
 */
const remember = <T>(find: (file: LocalFile) => Promise<T>) => {
  const known = new WeakMap<LocalFile, Promise<T>>();
  return (file: LocalFile) => {
    const found = known.get(file) ?? find(file);
    known.set(file, found);
    found.catch(() => known.delete(file));
    return found;
  };
};

const textOf = remember(({ uri }) => Files.text(uri));
const entriesOf = remember(({ uri }) => unZip(uri));

/** In another encoding some letters cannot be read here, and a parser refuses their stand-ins; the elements can. */
const isKml = (text: string) =>
  text.trimStart().startsWith('<') && new DOMParser().parseFromString(text.replaceAll('\ufffd', '')).documentElement?.nodeName === 'kml';

const kmlIn = async (file: LocalFile) => (await entriesOf(file))?.find(({ path, isFile }) => isFile && path.endsWith('.kml'))?.path;

/** Pickers often call such files plain data, so only the content counts. */
const formatOf = remember(async (file): Promise<Format | undefined> => {
  if (!BackendFilePreProcessing.has('KML') && isKml(await textOf(file))) return FileFormat.KML;
  if (BackendFilePreProcessing.has('KMZ')) return undefined;
  const kml = await kmlIn(file);
  return kml && isKml(await Files.text(kml)) ? FileFormat.KMZ : undefined;
});

/** "kml", "kmz" or nothing. */
export const getFormat = async (file: LocalFile) => (isSmall(file) && !isPicture(file) ? formatOf(file).catch(() => undefined) : undefined);

/** What the server is told: of an archive it gets the KML document alone. */
export const getPublishFormat = async (file: LocalFile) => ((await getFormat(file)) ? FileFormat.KML : undefined);

/** What kind of object the file becomes. */
export const getType = async (file: LocalFile) => {
  if (isPicture(file) && isSmall(file)) return types.QM_WHITEBOARD;
  return (await getFormat(file)) ? types.FEATURE_LAYER : file.type;
};

const uploadOf = remember(async (file): Promise<LocalFile> => {
  const format = await getFormat(file);
  if (!format) return file;
  const layer = { name: file.name, size: file.size, type: await getType(file) };
  return format === FileFormat.KML ? { ...file, ...layer } : { ...layer, uri: (await kmlIn(file))!, name: `${file.name}.kml` };
});

/** The file that is sent: for an archive with a map layer, the layer alone. */
export const getFile = (file: LocalFile) => uploadOf(file);

/** The ending of a path's last piece, in lower case. */
export const getExtention = (path?: string | null) => {
  const pieces = path?.split('/').pop()!.split('.') ?? [];
  return pieces.length > 1 ? pieces.pop()!.toLowerCase() : null;
};

const MEDIA_TYPES: Record<string, string> = {
  avi: types.AVI,
  mpeg: types.MPEG,
  ts: types.TS,
  webm: types.WEBM,
  '3g2': types.VIDEO_3G2,
  mp4: types.MP4,
  mov: types.QT,
  qt: types.QT,
  m4v: types.M4V,
  m4a: types.M4A,
  mp3: types.MP3,
  wav: types.WAV,
  aac: types.AAC,
  ogg: types.OGG_AUDIO,
  flac: types.FLAC,
  opus: types.OPUS,
};
const IMAGE_TYPES = ['image/jpeg', 'image/jpg', 'image/png'];

const typeByEnding = (ending: string | null) =>
  (ending && (MEDIA_TYPES[ending] ?? IMAGE_TYPES.find((type) => type.includes(ending)))) || '';

const LONGEST_NAME = 50;

const shorten = (name: string) => {
  const trimmed = name.trim();
  if (trimmed.length <= LONGEST_NAME) return trimmed || undefined;
  const ending = getExtention(trimmed);
  return ending === null ? trimmed.slice(0, LONGEST_NAME) : `${trimmed.slice(0, LONGEST_NAME - ending.length)}.${ending}`;
};

/** Completes the record itself: its size, its type by the ending, and a name that is not too long. */
export const prepareFileForUpload = async (file: LocalFile, createName?: (uri: string) => string | undefined) => {
  file.size ||= await Files.size(file.uri).catch(() => file.size);
  file.type ||= typeByEnding(getExtention(file.uri));
  const given = file.name || file.fileName;
  file.name = given ? shorten(given) : createName?.(file.uri);
};
