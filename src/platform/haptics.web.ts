/** One short, strong pulse. */
export const pulse = () => {
  globalThis.navigator?.vibrate?.(40);
};
