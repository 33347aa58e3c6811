import { useEffect, useEffectEvent } from 'react';
import { BackKey } from '../platform/backKey';

/**
 * Takes the back key for as long as the component is there, with or without a handler.
 * It registers only once: the newest is asked first, and a hidden screen must not come before an open one by drawing again.
 */
export const useBackKey = (onBack?: () => void, isFirst?: boolean) => {
  const press = useEffectEvent(() => {
    onBack?.();
    return true;
  });
  useEffect(() => BackKey.add(() => press(), isFirst).remove, [isFirst]);
};
