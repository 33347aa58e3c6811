import { useEffect, useEffectEvent, useRef } from 'react';
import type { ViewStyle } from 'react-native';
import { noop } from '../app/utils';

/** A browser selects the text below a long touch, and ends the touch with it. */
export const held = { userSelect: 'none' } as unknown as ViewStyle;

/** For what goes on while a control is held: each press has one end, also when the control goes or the system takes the touch away. */
export const useHold = (begin: () => void, end: () => void) => {
  const isHeld = useRef(false);
  const release = () => {
    if (!isHeld.current) return;
    isHeld.current = false;
    end();
  };
  const releaseLast = useEffectEvent(release);
  useEffect(() => () => releaseLast(), []);

  const press = () => {
    if (isHeld.current) return;
    isHeld.current = true;
    begin();
  };
  // Who takes long touches is spared the browser's own menu, which would end this one.
  return { onPressIn: press, onPressOut: release, onLongPress: noop };
};
