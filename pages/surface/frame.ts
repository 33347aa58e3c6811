import type { Position } from '../../src/data/drawings/pageContract';
import type { Space } from './space';

export type Sight = { center: Position; resolution: number; rotation: number; width: number; height: number };

/** Places on a canvas that shows the surface like this. Its middle is the middle of the view. */
export const frameOf = (space: Space, sight: Sight) => {
  const { center, resolution, rotation, width, height } = sight;
  const [cos, sin] = [Math.cos(rotation) / resolution, Math.sin(rotation) / resolution];
  return {
    ...sight,
    metresPerPixel: space.metresPerPixel(resolution, center),
    toPixel: ([x, y]: Position): Position => {
      const [dx, dy] = [x - center[0], center[1] - y];
      return [width / 2 + dx * cos - dy * sin, height / 2 + dx * sin + dy * cos];
    },
    toPoint: ([x, y]: Position): Position => {
      const [dx, dy] = [(x - width / 2) * resolution * resolution, (y - height / 2) * resolution * resolution];
      return [center[0] + dx * cos + dy * sin, center[1] + dx * sin - dy * cos];
    },
    isNear: ([x, y]: Position, margin: number) => x > -margin && y > -margin && x < width + margin && y < height + margin,
  };
};

export type Frame = ReturnType<typeof frameOf>;

/** What lies along something on the ground turns with it; everything else stays upright. */
export const angleOf = (frame: Frame, rotation?: number) => (rotation ? rotation + frame.rotation : 0);
