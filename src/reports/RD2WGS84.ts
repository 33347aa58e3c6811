/** The powers of x and y, and the seconds of arc that they count for. */
type Term = [p: number, q: number, seconds: number];

const LATITUDE: Term[] = [
  [0, 1, 3235.65389],
  [2, 0, -32.58297],
  [0, 2, -0.2475],
  [2, 1, -0.84978],
  [0, 3, -0.0655],
  [2, 2, -0.01709],
  [1, 0, -0.00738],
  [4, 0, 0.0053],
  [2, 3, -0.00039],
  [4, 1, 0.00033],
  [1, 1, -0.00012],
];
const LONGITUDE: Term[] = [
  [1, 0, 5260.52916],
  [1, 1, 105.94684],
  [1, 2, 2.45656],
  [3, 0, -0.81885],
  [1, 3, 0.05594],
  [3, 1, -0.05607],
  [0, 1, 0.01199],
  [3, 2, -0.00256],
  [1, 4, 0.00128],
  [0, 2, 0.00022],
  [2, 0, -0.00022],
  [5, 0, 0.00026],
];

/** Both tables are about this point, in units of 100 km. */
const convert = (start: number, terms: Term[]) => (x: number, y: number) => {
  const [dx, dy] = [(x - 155_000) * 0.00001, (y - 463_000) * 0.00001];
  return start + terms.reduce((sum, [p, q, seconds]) => sum + seconds * dx ** p * dy ** q, 0) / 3600;
};

export const RD2lat = convert(52.1551744, LATITUDE);
export const RD2lng = convert(5.38720621, LONGITUDE);

/** A missing coordinate is not the one at 0, which lies in France. */
const read = (coordinate: unknown) =>
  typeof coordinate === 'number' || (typeof coordinate === 'string' && coordinate.trim()) ? Number(coordinate) : NaN;

/** Latitude and longitude of a place in the Dutch national grid, which counts metres. */
export const RD2WGS84 = (x: unknown, y: unknown): [number, number] | undefined => {
  const place: [number, number] = [RD2lat(read(x), read(y)), RD2lng(read(x), read(y))];
  return place.every(Number.isFinite) ? place : undefined;
};
