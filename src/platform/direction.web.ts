const key = 'rightToLeft';

export const isRightToLeft = (): boolean => globalThis.localStorage?.getItem(key) === 'true';

/** Lasts until it is changed; the interface has to be started anew to follow it (`UtilsModule.recreateUI`). */
export const setRightToLeft = async (on: boolean): Promise<void> => localStorage.setItem(key, String(on));

/** A browser aligns each text by its own letters; on a phone a Latin name lines up with the Arabic ones around it. */
const alignTexts = () => {
  const { sheet } = document.getElementById('react-native-stylesheet') as HTMLStyleElement;
  for (const rule of sheet?.cssRules ?? []) {
    // What every text begins with; an alignment of its own comes later, and wins.
    if (rule instanceof CSSStyleRule && rule.selectorText.startsWith('.css-') && rule.style.textAlign === 'start')
      rule.style.textAlign = 'right';
  }
};

/** Properties for the root view, from which everything below takes its direction. */
export const directionProps = (): object => {
  if (!isRightToLeft()) return { dir: 'ltr' };
  alignTexts();
  return { dir: 'rtl' };
};

/** Properties for a view around what notices the system's direction, but not a page's. */
export const inPageDirection: object = { dir: 'ltr' };
