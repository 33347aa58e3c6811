import type MapBrowserEvent from 'ol/MapBrowserEvent';
import PointerInteraction from 'ol/interaction/Pointer';
import type { FeatureProperties } from '../../src/data/drawings/feature';
import { kindOf } from '../../src/data/drawings/kinds';
import type { Position } from '../../src/data/drawings/pageContract';
import { post } from './app';
import type { Frame } from './frame';
import { itemsAt } from './hits';
import { recordOf, type Item } from './items';
import { paintDrawing, paintHighlight, type Brush } from './paintDrawing';
import type { Cluster } from './paintScene';
import type { Scene } from './scene';
import { beginSketch, STROKES, type Pen } from './sketches';
import type { Space } from './space';
import { grab, isMovable, moveBy, paintHandles } from './transform';

/** A wet finger slips a little while it taps. */
export const SLIP = 8;
/** Two fingers that want to pinch come down within this time, in milliseconds. */
const PINCH = 300;
/** Two quick taps no further apart are on one thing. */
export const NEAR = 3 * SLIP;
/** A glove taps twice where one tap was meant: within this time, in milliseconds. */
const HURRY = 300;

type Gesture = { move: (frame: Frame, pixel: Position) => void; end: () => void; cancel: () => void };
type Surface = {
  space: Space;
  scene: Scene;
  frame: () => Frame;
  clusters: () => Cluster[];
  missing: () => Set<string>;
  miss: (id: string) => void;
  repaint: () => void;
};

/** What a finger does on the surface besides moving the view. */
export const createHand = ({ space, scene, frame: currentFrame, clusters, missing, miss, repaint }: Surface) => {
  const pen: Pen = {
    color: '#0000ff',
    fill: '#00000040',
    icon: '',
    text: '',
    textSize: 1,
    gridSize: 4,
    lineWidth: 4,
    lineStart: 1,
    lineEnd: 1,
  };
  let tool = 'pan';
  let taken = -HURRY;
  let sketch: Item | undefined;
  /** What a gesture has made of the held items. */
  let shapes = new Map<string, Item>();
  let gesture: Gesture | undefined;
  let began = 0;
  /** Where the map goes once the finger is lifted. */
  let waiting: (() => void) | undefined;
  let stamped = { place: [0, 0], at: -HURRY };

  const finish = () => {
    const done = sketch;
    sketch = undefined;
    if (!done || (kindOf(done.type)?.shape !== 'point' && !done.radius && done.parts[0].length < 2)) return repaint();
    scene.put(done);
    miss(done.id);
    post({ type: 'feature', feature: recordOf(space, done) });
  };

  const draw = (begin: Position): Gesture => {
    const grow = STROKES[tool]!;
    sketch = beginSketch(tool, pen, begin);
    return {
      move: (frame, pixel) => {
        sketch = grow(sketch!, frame, begin, frame.toPoint(pixel));
        repaint();
      },
      end: finish,
      cancel: () => {
        sketch = undefined;
        repaint();
      },
    };
  };

  /** Only what the gesture has changed: everything else may have changed elsewhere meanwhile. */
  const changedProperties = (item: Item, old: Item) => {
    const { rotation, radius } = item.properties;
    const properties: FeatureProperties = {};
    if (rotation !== old.properties.rotation) properties.rotation = rotation;
    if (radius !== old.properties.radius) properties.radius = radius;
    return properties;
  };

  const hold = (items: Item[], change: (frame: Frame, item: Item, to: Position) => Item): Gesture => {
    for (const { id } of items) {
      scene.held.add(id);
      miss(id);
    }
    shapes = new Map(items.map((item) => [item.id, item]));
    scene.touch();
    let hasMoved = false;
    const release = () => {
      shapes = new Map();
      scene.held.clear();
      scene.touch();
    };
    return {
      move: (frame, pixel) => {
        hasMoved = true;
        shapes = new Map(items.map((item) => [item.id, change(frame, item, pixel)]));
        repaint();
      },
      end: () => {
        const shaped = shapes;
        release();
        if (!hasMoved) return;
        const features = items.flatMap((old) => {
          const known = scene.items.get(old.id);
          // Somebody has deleted or locked it meanwhile.
          if (!known || known.properties.lock) return [];
          const item = shaped.get(old.id)!;
          const { parts, radius, extent } = item;
          const properties = changedProperties(item, old);
          scene.put({ ...known, parts, radius, extent, properties: { ...known.properties, ...properties } });
          return { id: old.id, geometry: recordOf(space, item).geometry, properties: { type: known.type, ...properties } };
        });
        if (features.length > 0) post({ type: 'updatedFeatures', features: { type: 'FeatureCollection', features } });
      },
      cancel: release,
    };
  };

  const begin = (frame: Frame, pixel: Position): Gesture | undefined => {
    if (STROKES[tool]) return draw(frame.toPoint(pixel));
    const movable = scene.selectedItems().filter(isMovable);
    if (movable.length === 0 || (tool !== 'select' && tool !== 'transform')) return undefined;
    const change = tool === 'transform' && movable.length === 1 ? grab(frame, movable[0], pixel) : undefined;
    if (change) return hold(movable, change);
    const isOn = itemsAt(frame, pixel, movable, []).length > 0;
    return isOn ? hold(movable, moveBy(pixel)) : undefined;
  };

  const interaction = new PointerInteraction({
    handleDownEvent: ({ pixel, activePointers = [] }: MapBrowserEvent) => {
      gesture = activePointers.length > 1 ? undefined : begin(currentFrame(), pixel as Position);
      began = performance.now();
      return !!gesture;
    },
    handleDragEvent: ({ pixel, activePointers = [], map, originalEvent }: MapBrowserEvent) => {
      if (activePointers.length > 1) {
        // A second finger wants to move the map. One that comes late, such as a palm or a raindrop, costs nobody a long line.
        if (performance.now() - began > PINCH) gesture?.end();
        else gesture?.cancel();
        gesture = undefined;
        return;
      }
      const frame = currentFrame();
      const events = (originalEvent as PointerEvent).getCoalescedEvents?.() ?? [];
      for (const event of events.length > 1 ? events : []) gesture?.move(frame, map.getEventPixel(event) as Position);
      gesture?.move(frame, pixel as Position);
    },
    handleUpEvent: () => {
      gesture?.end();
      gesture = undefined;
      waiting?.();
      waiting = undefined;
      return false;
    },
  });

  /** A tap: it places, selects, or names a point. */
  const tap = (pixel: Position, resolution?: number) => {
    const frame = currentFrame();
    const point = frame.toPoint(pixel);
    if (tool.startsWith('coord')) {
      // The second tap on the button that has asked for a place is for no place on the map.
      if (performance.now() - taken >= HURRY) post({ type: 'coords', coords: space.locate(point), resolution });
      return;
    }
    const made = kindOf(tool)?.made;
    if (made === 'tap') {
      const [last, now] = [stamped, performance.now()];
      if (now - last.at < HURRY && Math.hypot(pixel[0] - last.place[0], pixel[1] - last.place[1]) < NEAR) return;
      stamped = { place: pixel, at: now };
      sketch = beginSketch(tool, pen, point);
      return finish();
    }
    if (made === 'taps') {
      const last = sketch?.parts[0].at(-1);
      // A glove taps twice where one tap was meant.
      if (last && Math.hypot(point[0] - last[0], point[1] - last[1]) < SLIP * frame.resolution) return;
      sketch = sketch ? { ...sketch, parts: [[...sketch.parts[0], point]] } : beginSketch(tool, pen, point);
      return repaint();
    }
    if (tool === 'select' || tool === 'transform')
      scene.select(itemsAt(frame, pixel, scene.items.values(), clusters()).map(({ id }) => id));
  };

  return {
    interaction,
    pen,
    tap,
    finish,
    /** Whether the finger draws or moves something instead of the map. */
    isDrawing: () => !!gesture || !!kindOf(tool)?.made,
    /** A map that moves under the finger would spoil what that draws or moves. */
    whenLifted: (move: () => void) => {
      if (gesture) waiting = move;
      else move();
    },
    isChoosingPlace: () => tool.startsWith('coord'),
    setTool: (name: string) => {
      gesture?.cancel();
      gesture = sketch = undefined;
      tool = name;
      taken = performance.now();
      repaint();
    },
    removeLastPoint: () => {
      const points = sketch?.parts[0].slice(0, -1) ?? [];
      sketch = sketch && points.length > 0 ? { ...sketch, parts: [points] } : undefined;
      repaint();
    },
    /** What lies over the picture. */
    paint: (brush: Brush) => {
      for (const id of new Set([...missing(), ...scene.held])) {
        const item = shapes.get(id) ?? scene.items.get(id);
        if (item) paintDrawing(brush, item);
      }
      const selected = scene.selectedItems().map((item) => shapes.get(item.id) ?? item);
      selected.forEach((item) => paintHighlight(brush, item));
      if (tool === 'transform' && selected.length === 1 && isMovable(selected[0])) paintHandles(brush, selected[0]);
      if (sketch) paintSketch(brush, sketch);
    },
  };
};

const paintSketch = (brush: Brush, sketch: Item) => {
  const [line] = sketch.parts;
  if (line.length > 1 || sketch.radius) paintDrawing(brush, sketch);
  const { context, frame } = brush;
  // The points that an undo takes back, and the first one of a line that is only a point yet.
  if (kindOf(sketch.type)?.made !== 'taps') return;
  for (const point of line) {
    context.beginPath();
    context.arc(...frame.toPixel(point), 5, 0, 2 * Math.PI);
    context.fillStyle = '#ffffff';
    context.fill();
    context.strokeStyle = '#000006';
    context.lineWidth = 2;
    context.stroke();
  }
};
