const key = 'rightToLeft';

export const isRightToLeft = (): boolean => globalThis.localStorage?.getItem(key) === 'true';

/** Lasts until it is changed; the interface has to be started anew to follow it (`UtilsModule.recreateUI`). */
export const setRightToLeft = async (on: boolean): Promise<void> => localStorage.setItem(key, String(on));

/** Properties for the root view, from which everything below takes its direction. */
export const directionProps = (): object => ({ dir: isRightToLeft() ? 'rtl' : 'ltr' });
