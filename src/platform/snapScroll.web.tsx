import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { SnapScrollProps } from './snapScrollTypes';

export type { SnapScrollHandle } from './snapScrollTypes';

/** A row of cards that always comes to rest with one of them in the middle. */
export const SnapScroll = ({ ref, interval, inset, onScroll, onRest, children }: SnapScrollProps) => {
  const view = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => ({
    show: (index) => view.current?.children[index]?.scrollIntoView({ behavior: 'smooth', inline: 'center', block: 'nearest' }),
  }));
  const rest = useEffectEvent(onRest);
  useEffect(() => {
    const element = view.current!;
    const end = () => rest();
    element.addEventListener('scrollend', end);
    return () => element.removeEventListener('scrollend', end);
  }, []);
  return (
    <div
      ref={view}
      // Where texts run from right to left the numbers are negative.
      onScroll={() => onScroll(Math.abs(view.current!.scrollLeft))}
      style={{ display: 'flex', overflowX: 'auto', scrollSnapType: 'x mandatory', scrollbarWidth: 'none', paddingInline: inset }}
    >
      {children.map((card, index) => (
        <div key={index} style={{ flex: 'none', width: interval, scrollSnapAlign: 'center' }}>
          {card}
        </div>
      ))}
    </div>
  );
};
