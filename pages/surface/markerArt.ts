/*
 * Turns an item of the map into the address of its picture, and a cluster of many into one for its
 * type. The item's type decides the path: ready icons are looked up in what the app has told, and
 * the others are made from drawings and colours. What is made goes through one store for the whole
 * module, so a picture that many items share is built once. The store's keys are therefore built
 * from what tells the pictures apart.
 */
import { EXTERNAL_LOCATION_REPLACEMENT } from '../../src/core/colors';
import { ICON_PRESENTATION, STATIC_ICONS } from '../../src/data/drawings/mapCommands';
import type { PresentationConfig } from '../../src/data/drawings/mapPresentation';
import { FileIcons } from '../../src/icons/files';
import { externalCluster, locationDiscIcon, trackingCluster } from '../../src/icons/locationMarkers';
import { MapToolIcons } from '../../src/icons/mapTools';
import { marker } from '../../src/icons/marker';
import type { Item } from './items';
import { svgAddress } from './sprites';

const I = STATIC_ICONS;

type Colours = (string | null | undefined)[];

/**
 * The numbers of the icons left once clusters and locations are taken out by name. As `FILES` is a
 * record over this type, a new file icon does not compile until it has a drawing there.
 */
type StaticIcon = {
  [name in keyof typeof I]: name extends `CLUSTER_${string}` | `${string}_LOCATION` ? never : (typeof I)[name];
}[keyof typeof I];
const FILES: Record<StaticIcon, (...colours: (string | undefined)[]) => string> = {
  [I.FILE_DEFAULT]: FileIcons.file,
  [I.FILE_PENDING]: () => FileIcons.pendingFile(),
  [I.FILE_IMAGE]: () => FileIcons.image(),
  [I.FILE_WEBCAM]: () => FileIcons.webcam(),
  [I.FILE_WEBPAGE]: () => FileIcons.webpage(),
  [I.FILE_GMS]: () => FileIcons.gmsFileMap(),
  [I.FILE_PDF]: () => FileIcons.pdf(),
  [I.FILE_SITREP]: (colour, ink) => FileIcons.sitrep(colour, ink),
  [I.FILE_RAPID_SOS]: () => FileIcons.rapidSOS(),
  [I.TEAM_LIST]: () => FileIcons.teamList(),
  [I.FEATURE_LAYER]: () => FileIcons.featureLayer(),
  [I.GOOGLE_CALENDAR]: () => FileIcons.googleCalendar(),
  [I.GOOGLE_DOCS]: () => FileIcons.googleDocs(),
  [I.GOOGLE_FORMS]: () => FileIcons.googleForms(),
  [I.GOOGLE_MEET]: () => FileIcons.googleMeet(),
  [I.GOOGLE_SHEETS]: () => FileIcons.googleSheets(),
  [I.GOOGLE_SLIDES]: () => FileIcons.googleSlides(),
  [I.VIDEO]: () => FileIcons.video(),
  [I.MS_WORD]: () => FileIcons.msWord(),
  [I.MS_EXCEL]: () => FileIcons.msExcel(),
  [I.MS_PPT]: () => FileIcons.msPpt(),
  [I.AUDIO]: () => FileIcons.audio(),
};

/** The four colours of a person, in their order. */
const MODES = ['USER', 'DEPT', 'STATUS', 'NETWORK'];
/**
 * An unknown mode has index -1, finds no colour and so gives white, as does a colour that is null
 * or empty. For example, 'STATUS' has index 2 and takes the third colour.
 */
const colourBy = (colors: Colours = [], mode = '') => colors[MODES.indexOf(mode)] || '#ffffff';

/** What the app has told of how things look. */
export type Look = {
  presentation: PresentationConfig;
  /** Icon address → its picture as a data address. */
  icons: Record<string, string>;
  /** "integration:group" → the icon's file, one character for each byte. */
  feedIcons: Record<string, string>;
};

/**
 * What begins with '<', after any white space, is taken as SVG and can be coloured. Anything else
 * is passed on as a PNG with its own colours.
 */
const feedIcon = (file: string, [colour]: Colours = []) => {
  if (!file.trimStart().startsWith('<')) return `data:image/png;base64,${btoa(file)}`;
  // Each character stands for one byte, so letters beyond ASCII have to be put together again: 'é'
  // arrives as the two characters C3 and A9, and becomes one only when decoded as UTF-8.
  const bytes = Uint8Array.from(file, (character) => character.charCodeAt(0));
  const svg = new TextDecoder().decode(bytes);
  return svgAddress(svg.replaceAll(new RegExp(EXTERNAL_LOCATION_REPLACEMENT, 'gi'), colour || '#ffffff'));
};

/**
 * A number without a drawing of its own, or text that gave NaN, falls back to the plain file.
 */
const fileIcon = (icon: number, [colour, ink]: Colours = []) => {
  if (icon !== I.FILE_RAPID_SOS) return (FILES[icon as StaticIcon] ?? FileIcons.file)(colour ?? undefined, ink ?? undefined);
  return FileIcons.rapidSOS()
    .replaceAll('#ea2427', colour ?? '')
    .replaceAll('#29a8df', ink ?? '');
};

const PINS: Record<string, () => string> = {
  home: () => MapToolIcons.goToHomeIcon(),
  lookupMarker: () => marker('#d13b2e', 48),
};

/**
 * Lives as long as the page, and nothing is taken out of it.
 */
const addresses = new Map<string, string>();
/**
 * `make` runs only for a key that is not there yet. Whatever changes a picture has to be in its
 * key, or the earlier picture is shown again.
 */
const keep = (key: string, make: () => string) => {
  const address = addresses.get(key) ?? make();
  addresses.set(key, address);
  return address;
};

/** The picture of a marker or an icon, as an address. */
export const artOf = ({ type, icon, colors, id, properties }: Item, { presentation, icons, feedIcons }: Look): string | undefined => {
  if (type === 'icon') return icons[String(icon)] ?? String(icon);
  if (type === 'externalLocation') {
    // Until the app has sent the feed's icon there is no picture, and nothing is stored, so a
    // later call can still find it.
    const file = feedIcons[String(icon)];
    return file && keep(`${file.length} ${icon} ${colors}`, () => feedIcon(file, colors));
  }
  if (type === 'marker') return keep(`marker ${id}`, () => svgAddress((PINS[id] ?? (() => marker('#188edd', 48)))()));
  if (type === 'file') return keep(`${icon} ${colors}`, () => svgAddress(fileIcon(Number(icon), colors)));
  const { iconColor, haloColor } = presentation.user;
  // The presentation says which of a person's four colours fills the disc and which its ground:
  // with a `haloColor` of 'DEPT', `ground` is `colors[1]`.
  const [inside, ground] = [colourBy(colors, iconColor), colourBy(colors, haloColor)];
  const source = icon === I.DEAD_RECKON_LOCATION ? 'user' : 'gps';
  const isMoving = icon === I.BEARING_LOCATION;
  return keep(`${source} ${isMoving} ${inside} ${ground} ${properties.type}`, () =>
    svgAddress(locationDiscIcon({ source, isMoving, size: 64, fgFill: inside, bgFill: ground })),
  );
};

/** In place of many that would hide one another. */
export const clusterArt = (type: string) =>
  keep(`cluster ${type}`, () =>
    svgAddress(
      type === 'externalLocation'
        ? externalCluster(64, 64)
        : trackingCluster(64, 64, type === 'file' ? 'rgba(252,223,177,0.95)' : undefined),
    ),
  );

/** Whether the picture turns with the way in which its subject moves. */
export const isTurned = ({ type, icon, presentation }: Item) =>
  type === 'icon' || (type === 'resource' ? icon === I.BEARING_LOCATION : presentation === ICON_PRESENTATION.ROTATE);

/**
 * A person gets the same colour as the inside of the disc in `artOf`. Others take their first
 * colour, and the fallback only when that is null or missing.
 */
export const simpleColour = ({ type, colors }: Item, { presentation }: Look) =>
  type === 'resource' ? colourBy(colors, presentation.user.iconColor) : (colors?.[0] ?? '#fcdfb1');
