import Layer from 'ol/layer/Layer';
import type { FrameState } from 'ol/Map';
import ViewHint from 'ol/ViewHint';
import type { Position } from '../../src/data/drawings/pageContract';
import { frameOf, type Frame, type Sight } from './frame';
import type { Brush } from './paintDrawing';
import { paintScene, type Painted, type World } from './paintScene';
import type { Space } from './space';

/** So much of the view's size the picture reaches beyond each edge: a finger pulls no empty strip into view. */
const REACH = 0.2;
/** What painting may take of a frame while a finger moves the map, and otherwise, in milliseconds. */
const WHILE_MOVING = 4;
const AT_REST = 12;
/** Painting is followed by a pause of so many times as long, unless it was short; but nobody waits very long for news. */
const PAUSE = 6;
const LONGEST_PAUSE = 700;
const SHORT = 5;

type Canvas = { element: HTMLCanvasElement; frame?: Frame; painted: Painted; without: Set<string> };

const createCanvas = (): Canvas => {
  const element = document.createElement('canvas');
  element.style.cssText = 'position:absolute;left:0;top:0;transform-origin:0 0;will-change:transform';
  return { element, painted: { clusters: [], labelled: new Set() }, without: new Set() };
};

/**
 * Everything on the surface as one picture. While the view moves the browser moves the picture, and a new one is painted beside
 * it in small steps: with thousands of people the map follows the finger as if it were empty.
 */
export const createPicture = (space: Space, look: Pick<Brush, 'look' | 'sprites'>, worldOf: () => World & { held: Set<string> }) => {
  const holder = document.createElement('div');
  holder.style.cssText = 'position:absolute;left:0;top:0;right:0;bottom:0;overflow:hidden;pointer-events:none';
  let [front, back] = [createCanvas(), createCanvas()];
  holder.append(front.element);

  let work: Generator<void, Painted> | undefined;
  let isStale = true;
  let began = 0;
  let restUntil = 0;
  let waiting: ReturnType<typeof setTimeout>;
  let planned = 0;
  let lastFrame: CSSNumberish | null = null;

  const begin = (sight: Sight, ratio: number) => {
    const { element } = back;
    // Whole pixels of the screen on all sides: otherwise every letter would be blurred.
    const pixels = [sight.width, sight.height].map((side) => Math.round(side * ratio) + 2 * Math.round(side * ratio * REACH));
    const [width, height] = pixels.map((side) => side / ratio);
    if (element.width !== pixels[0] || element.height !== pixels[1]) [element.width, element.height] = pixels;
    else element.getContext('2d')!.clearRect(0, 0, ...(pixels as Position));
    element.style.width = `${width}px`;
    element.style.height = `${height}px`;
    const context = element.getContext('2d')!;
    context.setTransform(ratio, 0, 0, ratio, 0, 0);
    back.frame = frameOf(space, { ...sight, width, height });
    const world = worldOf();
    back.without = new Set(world.held);
    const items = [...world.items].filter(({ id }) => !world.held.has(id));
    work = paintScene({ context, frame: back.frame, ratio, ...look }, { ...world, items, labelled: front.painted.labelled });
    isStale = false;
    began = performance.now();
  };

  /** Paints for so many milliseconds, and shows the picture once it is done. */
  const paint = (budget: number) => {
    const end = performance.now() + budget;
    let step = work!.next();
    while (!step.done && performance.now() < end) step = work!.next();
    if (!step.done) return;
    work = undefined;
    back.painted = step.value;
    [front, back] = [back, front];
    holder.replaceChildren(front.element);
    // Others draw what it lacks.
    if (front.without.size > 0 || back.without.size > 0) layer.getMapInternal()?.render();
    // The browser's own share in it is known only by the time that has passed.
    const took = performance.now() - began;
    restUntil = performance.now() + (took > SHORT ? Math.min(took * PAUSE, LONGEST_PAUSE) : 0);
  };

  /** Lays the picture where the view is now. */
  const follow = (sight: Sight) => {
    const { frame, element } = front;
    if (!frame) return;
    const now = frameOf(space, sight);
    const [x, y] = now.toPixel(frame.toPoint([0, 0]));
    const scale = frame.resolution / sight.resolution;
    const turn = sight.rotation - frame.rotation;
    element.style.transform = `translate(${x}px, ${y}px) rotate(${turn}rad) scale(${scale})`;
  };

  const isAt = (sight: Sight, isMoving: boolean) => {
    const { frame } = front;
    if (!frame || frame.resolution !== sight.resolution || frame.rotation !== sight.rotation) return false;
    const away = Math.hypot(frame.center[0] - sight.center[0], frame.center[1] - sight.center[1]) / sight.resolution;
    return isMoving ? away < (Math.min(sight.width, sight.height) * REACH) / 2 : away < 0.01;
  };

  let sight: Sight | undefined;
  let ratio = 1;
  let isMoving = false;

  const step = () => {
    if (!sight) return;
    if (!work && performance.now() >= restUntil && (isStale || !isAt(sight, isMoving))) begin(sight, ratio);
    // The map's own frame and the one asked for below can be the same.
    const { currentTime } = document.timeline;
    if (work && currentTime !== lastFrame) paint(isMoving ? WHILE_MOVING : AT_REST);
    lastFrame = currentTime;
    follow(sight);
    if (work || isStale || !isAt(sight, isMoving)) again();
  };

  const again = () => {
    clearTimeout(waiting);
    const rest = work ? 0 : restUntil - performance.now();
    if (rest > 0) waiting = setTimeout(again, rest);
    // Not by the map: it would draw its tiles again, too.
    else {
      cancelAnimationFrame(planned);
      planned = requestAnimationFrame(step);
    }
  };

  const render = ({ viewState, size, pixelRatio, viewHints }: FrameState) => {
    const { center, resolution, rotation } = viewState;
    sight = { center: center as Position, resolution, rotation, width: size[0], height: size[1] };
    ratio = pixelRatio;
    isMoving = viewHints[ViewHint.ANIMATING] > 0 || viewHints[ViewHint.INTERACTING] > 0;
    step();
    return holder;
  };
  const layer = new Layer({ render });

  return {
    layer,
    changed: () => {
      isStale = true;
      again();
    },
    /** What the picture that is seen does not show, or not as it is now. */
    missing: () => front.without,
    miss: (id: string) => [front, back].forEach(({ without }) => without.add(id)),
    clusters: () => front.painted.clusters,
  };
};
