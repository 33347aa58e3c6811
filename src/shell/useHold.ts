import { useEffect, useEffectEvent, useRef } from 'react';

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
  return { onPressIn: press, onPressOut: release };
};
