import { I18nManager } from 'react-native';

export const isRightToLeft = (): boolean => I18nManager.isRTL;

/** Lasts until it is changed; the interface has to be started anew to follow it (`UtilsModule.recreateUI`). */
export const setRightToLeft = async (on: boolean): Promise<void> => {
  I18nManager.allowRTL(on);
  I18nManager.forceRTL(on);
};

/** Properties for the root view, from which everything below takes its direction. The system sees to it by itself. */
export const directionProps = (): object => ({});

/** Properties for a view around what notices the system's direction, but not a page's. */
export const inPageDirection: object = {};
