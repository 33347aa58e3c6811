/** The map's scales, in metres per pixel, spread over a slider so that the near ones have room. */
const FARTHEST = 20_000;
/** Math.cbrt would put some of the usual scales one position lower. */
const CUBE_ROOT = 1 / 3;

const clamp = (value: number, most: number) => Math.min(Math.max(value, 0), most);

export const toMetersPerPixel = (position: number) => FARTHEST * clamp(position, 1) ** 3;
export const fromMetersPerPixel = (scale: number) => Math.pow(clamp(scale, FARTHEST) / FARTHEST, CUBE_ROOT);
