import type Map from 'ol/Map';

const PATIENCE = 5000;

/** Waits for the tiles, but not for ever: a snapshot with a hole is better than none. */
const settled = (map: Map) =>
  new Promise<void>((resolve) => {
    map.once('rendercomplete', () => resolve());
    setTimeout(resolve, PATIENCE);
    map.render();
  });

/** The map as it is seen, as a PNG; nothing when the browser doesn't hand it out. */
export const takeSnapshot = async (map: Map): Promise<string> => {
  await settled(map);
  const viewport = map.getViewport()!;
  const ratio = window.devicePixelRatio;
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [viewport.clientWidth, viewport.clientHeight].map((side) => Math.round(side * ratio));
  const context = canvas.getContext('2d')!;
  for (const layer of viewport.querySelectorAll<HTMLCanvasElement>('.ol-layers canvas')) {
    if (layer.width === 0) continue;
    const { transform, width, height } = getComputedStyle(layer);
    const matrix = new DOMMatrix(transform === 'none' ? '' : transform);
    // A canvas is as large in pixels as it likes, and is laid out in another size.
    matrix.scaleSelf(parseFloat(width) / layer.width, parseFloat(height) / layer.height);
    context.setTransform(new DOMMatrix().scaleSelf(ratio).multiply(matrix));
    context.globalAlpha = Number(layer.parentElement!.style.opacity || 1);
    context.drawImage(layer, 0, 0);
  }
  try {
    return canvas.toDataURL('image/png');
  } catch {
    return '';
  }
};
