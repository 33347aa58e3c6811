import { scriptElement } from '../core/pageScript';
import type { MapOperations, PageGlobals, Position, Surface, WhiteboardOperations } from '../data/drawings/pageContract';
import { PLAIN_OPERATIONS } from '../data/drawings/pageContract';
import { pageAsset } from '../platform/pageAsset';

export type PageName = 'map' | 'whiteboard';

const scripts: Partial<Record<PageName, string>> = {};

/** Screens with a page are there only once its script is: then they open without a connection too. */
export const fetchPage = async (name: PageName) => {
  scripts[name] = await pageAsset(`${name}.js`);
};

const STYLE = `
  @font-face { font-family: "ESRI Default Marker"; font-weight: 400; src: local("Lato"); }
  * { -webkit-touch-callout: none; -webkit-user-select: none; user-select: none; -webkit-tap-highlight-color: transparent; }
  html, body { margin: 0; padding: 0; width: 100%; height: 100%; overflow: hidden; background: #000; }
  #ol { width: 100%; height: 100vh; background: #000; }
`;

/** The whole page as one text. */
export const pageDocument = (name: PageName) => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <title>${name === 'map' ? 'Map' : 'Whiteboard'}</title>
    <meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
    <style>${STYLE}</style>
    ${scriptElement(scripts[name] ?? '')}
  </head>
  <body><div id="ol"></div></body>
</html>`;

/** What is not set stays away. */
export const startScript = (globals: PageGlobals) => `Object.assign(window, ${JSON.stringify(globals)}); init();`;

export type Operations = MapOperations & WhiteboardOperations;

/** The text that calls an operation of a page; before the page knows its operations it does nothing. */
export const pageCall = <Name extends keyof Operations>(name: Name, ...values: Parameters<Operations[Name]>) => {
  const given = (values as unknown[]).slice(0, values.findLastIndex((value) => value !== undefined) + 1);
  const texts = given.map((value) => JSON.stringify(value ?? null));
  return `window.bridge && bridge.${name}(${(PLAIN_OPERATIONS.has(name) ? texts : texts.map((text) => JSON.stringify(text))).join(', ')})`;
};

type Marks = Pick<Surface, 'renderLookup' | 'renderSelectionMarker' | 'renderHome'>;

/** The same for the marks that the map itself puts up. */
export const markCall = <Name extends keyof Marks>(name: Name, ...values: Parameters<Marks[Name]>) =>
  `window.bridge && bridge.whiteboard.${name}(${values.map((value) => JSON.stringify(value)).join(', ')})`;

/** The text that moves the map to a place, as near as it is now. */
export const panCall = (place: Position) =>
  `window.bridge && bridge.panToCoordinates(${JSON.stringify(place)}, bridge.whiteboard.view.getZoom())`;
