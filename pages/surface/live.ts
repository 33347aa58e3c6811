import Layer from 'ol/layer/Layer';
import type { FrameState } from 'ol/Map';
import type { Position } from '../../src/data/drawings/pageContract';
import { frameOf } from './frame';
import type { Brush } from './paintDrawing';
import type { Space } from './space';

/** What has to follow the finger at once: it is painted anew in each frame, and so has to be little. */
export const createLiveLayer = (space: Space, look: Pick<Brush, 'look' | 'sprites'>, paint: (brush: Brush) => void) => {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'position:absolute;left:0;top:0;width:100%;height:100%;pointer-events:none';
  const context = canvas.getContext('2d')!;

  let shown: FrameState | undefined;
  let planned = 0;

  const render = (state: FrameState) => {
    cancelAnimationFrame(planned);
    shown = state;
    const { viewState, size, pixelRatio: ratio } = state;
    const [width, height] = size;
    const pixels = size.map((side) => Math.round(side * ratio));
    if (canvas.width !== pixels[0] || canvas.height !== pixels[1]) [canvas.width, canvas.height] = pixels;
    context.setTransform(ratio, 0, 0, ratio, 0, 0);
    context.clearRect(0, 0, width, height);
    context.textAlign = 'center';
    context.textBaseline = 'middle';
    context.lineCap = context.lineJoin = 'round';
    const { center, resolution, rotation } = viewState;
    paint({ context, frame: frameOf(space, { center: center as Position, resolution, rotation, width, height }), ratio, ...look });
    return canvas;
  };

  return {
    layer: new Layer({ render }),
    /** Without the map, which would draw its tiles again, too: that takes longer than all that follows the finger. */
    repaint: () => {
      cancelAnimationFrame(planned);
      planned = requestAnimationFrame(() => shown && render(shown));
    },
  };
};
