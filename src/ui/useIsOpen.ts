import { useCallback, useEffect, useRef } from 'react';

/** Whether the screen is still there: an answer that comes later must not lead anybody away from another one. */
export const useIsOpen = () => {
  const open = useRef(true);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);
  return useCallback(() => open.current, []);
};
