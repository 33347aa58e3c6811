/*
 * Chooses which names appear on the map at a zoom level, and where. Every name brings one or more
 * spots in order of preference, and place takes the first that keeps clear of the names already
 * set. Places come before roads and so win the room.
 */
import { METRES_TO_PIXELS, PLACES, ROADS, TURN, type Point } from './town';

type Label = { text: string; at: Point; size: number; angle: number; isWater?: boolean };

const PLACE_SIZES = [22, 28, 38];
const ROAD_SIZES = [24, 24, 22, 20];

/** A street's name lies along its straight parts, wherever there is room. Each spot has some others to fall back on. */
const namesOf = ({ name, line, kind }: (typeof ROADS)[0], scale: number): Label[][] => {
  const size = ROAD_SIZES[kind];
  // Estimated width of the name, taking 0.62 of the size per letter, turned from pixels into
  // metres.
  const room = (name.length * size * 0.62) / scale;
  return line.slice(1).flatMap(([x, y], index) => {
    const [a, b] = line[index];
    const length = Math.hypot(x - a, y - b);
    // Repeats a name about every 900 pixels, or once where it just fits. At scale 1 with room 200,
    // a length of 2000 gives 2, 500 gives 1 and 150 none.
    const times = Math.floor(length / Math.max(room, 900 / scale)) || (length > room ? 1 : 0);
    const angle = ((-Math.atan2(y - b, x - a) - TURN) * 180) / Math.PI;
    // Half turns bring the angle between -90 and 90, so no name stands on its head: 170 becomes
    // -10.
    const upright = angle - 180 * Math.round(angle / 180);
    return Array.from({ length: times }, (_, step) =>
      [0, -0.18, 0.18, -0.3, 0.3].map((shift): Label => {
        const part = (step + 0.5 + shift) / times;
        return { text: name, at: [a + (x - a) * part, b + (y - b) * part], size, angle: upright };
      }),
    );
  });
};

/** A chain of discs that covers a text. */
const cover = ({ text, at: [x, y], size, angle }: Label, scale: number): Point[] => {
  const half = text.length * size * 0.27;
  // Undoes the conversion in namesOf, from degrees on the screen back to a direction in the town.
  const turn = (-angle * Math.PI) / 180 - TURN;
  const steps = Math.ceil(half / size);
  return Array.from({ length: 2 * steps + 1 }, (_, step) => {
    const along = (half * (step - steps)) / steps / scale;
    return [x + along * Math.cos(turn), y + along * Math.sin(turn)];
  });
};

const place = (z: number): Label[] => {
  const scale = METRES_TO_PIXELS * 2 ** z;
  const places = PLACES.filter(({ from, to }) => z >= from && z <= to).map(({ name, at, size, water }): Label[] => [
    { text: name, at, size: PLACE_SIZES[size - 1], angle: 0, isWater: water },
  ]);
  const taken: Point[] = [];
  const isFree = (label: Label) => {
    const reach = (label.size * 1.25) / scale;
    return !cover(label, scale).some(([x, y]) => taken.some(([a, b]) => Math.hypot(x - a, y - b) < reach));
  };
  return [...places, ...(z > 14 ? ROADS.flatMap((road) => namesOf(road, scale)) : [])].flatMap((spots) => {
    const free = spots.find(isFree);
    if (free) taken.push(...cover(free, scale));
    // A name without a free spot is left out at this zoom level.
    return free ?? [];
  });
};

const known = new Map<number, Label[]>();

/** The same on every tile of a zoom level, so that a name may lie on two. */
export const labelsAt = (z: number) => {
  const labels = known.get(z) ?? place(z);
  known.set(z, labels);
  return labels;
};
