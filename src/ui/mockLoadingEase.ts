/**
 * Turns a share of time into a height on a curve made of joined cubic Bézier pieces. The curve is
 * sampled once, on first use, as points with the distance travelled so far; each call then looks
 * up the point at its share of the total distance and interpolates between two neighbours.
 */
type Point = readonly [x: number, y: number];

/** Bézier curves joined end to end from (0, 0): how far a request seems to have come. */
const CURVES: (readonly [Point, Point, Point])[] = [
  [
    [0.044, 0.069],
    [0.02, 0.156],
    [0.072, 0.176],
  ],
  [
    [0.098, 0.186],
    [0.172, 0.158],
    [0.194, 0.522],
  ],
  [
    [0.194, 0.528],
    [0.322, 0.524],
    [0.402, 0.546],
  ],
  [
    [0.467, 0.564],
    [0.51, 0.62],
    [0.51, 0.752],
  ],
  [
    [0.51, 0.765],
    [0.754, 0.708],
    [0.8, 0.9],
  ],
  [
    [0.828, 1.019],
    [0.926, 1],
    [1, 1],
  ],
];
const STEPS = 50;

const sample = () => {
  const samples = [{ length: 0, y: 0 }];
  let start: Point = [0, 0];
  let last = start;
  for (const [first, second, end] of CURVES) {
    const at = (t: number, axis: 0 | 1) =>
      (1 - t) ** 3 * start[axis] + 3 * (1 - t) ** 2 * t * first[axis] + 3 * (1 - t) * t ** 2 * second[axis] + t ** 3 * end[axis];
    // Starts at 1 because the point at 0 is the end of the previous curve, which is already in the
    // list.
    for (let step = 1; step <= STEPS; step++) {
      const [x, y] = [at(step / STEPS, 0), at(step / STEPS, 1)];
      samples.push({ length: samples[samples.length - 1].length + Math.hypot(x - last[0], y - last[1]), y });
      last = [x, y];
    }
    start = end;
  }
  return samples;
};
let samples: ReturnType<typeof sample> | undefined;

/** Moves along the curve at an even speed; gives how high it has come. */
export const mockLoadingEase = (time: number) => {
  samples ??= sample();
  const length = time * samples[samples.length - 1].length;
  const next = samples.findIndex((sample) => sample.length >= length);
  // Index 0 means a time of 0 or less; -1 means a distance beyond the last sample, as for a time
  // above 1.
  if (next < 1) return next === 0 ? 0 : 1;
  const [a, b] = [samples[next - 1], samples[next]];
  // `a.length` is below `length` and `b.length` is not, so the divisor is never zero.
  return a.y + ((b.y - a.y) * (length - a.length)) / (b.length - a.length);
};
