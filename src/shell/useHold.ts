import { useEffect, useEffectEvent, useRef } from 'react';
import type { ViewStyle } from 'react-native';
import { noop } from '../core/utils';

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
  return {
    onPressIn: press,
    onPressOut: release,
    // Who takes long touches is spared the browser's own menu, which would end this one.
    onLongPress: noop,
    // A browser also ends the touch on what loses the focus, as when an alert opens. So it never gets it from a finger.
    onMouseDown: (event: { preventDefault: () => void }) => event.preventDefault(),
  };
};
