/**
 * Copies the map without one key; the given map stays as it was.
 */
export const without = <T>(map: Record<string, T>, key: string): Record<string, T> => {
  const { [key]: _removed, ...others } = map;
  return others;
};
