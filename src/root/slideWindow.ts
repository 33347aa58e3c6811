type Range = [number, number];

/** The value, held within the first range and carried over to the second. */
export const interpolate = (value: number, [inMin, inMax]: Range, [outMin, outMax]: Range) => {
  const held = Math.min(Math.max(value, inMin), inMax);
  if (inMin === inMax || outMin === outMax) return held;
  return ((held - inMin) / (inMax - inMin)) * (outMax - outMin) + outMin;
};
