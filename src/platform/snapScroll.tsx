/*
 * Lays the cards out in a horizontal ScrollView that snaps at each interval. Offsets pass through
 * one conversion in both directions, so owners count from the first card whichever way texts run.
 */
import { useImperativeHandle, useRef } from 'react';
import { ScrollView, View, type NativeScrollEvent } from 'react-native';
import { isRightToLeft } from './direction';
import type { SnapScrollProps } from './snapScrollTypes';

export type { SnapScrollHandle } from './snapScrollTypes';

/** A row of cards that always comes to rest with one of them in the middle. */
export const SnapScroll = ({ ref, interval, inset, onScroll, onRest, children }: SnapScrollProps) => {
  const view = useRef<ScrollView>(null);
  // The phone counts from the left.
  const fromStart = (x: number) => (isRightToLeft() ? (children.length - 1) * interval - x : x);
  // The conversion is its own inverse, so it serves here and in follow. With 5 cards of 100 from
  // right to left, card 1 lies at 400 - 100 = 300, and 300 is reported as 100.
  useImperativeHandle(ref, () => ({ show: (index) => view.current?.scrollTo({ x: fromStart(index * interval) }) }));
  const follow = ({ nativeEvent }: { nativeEvent: NativeScrollEvent }) => onScroll(fromStart(nativeEvent.contentOffset.x));
  return (
    <ScrollView
      ref={view}
      horizontal
      showsHorizontalScrollIndicator={false}
      snapToInterval={interval}
      decelerationRate="fast"
      scrollEventThrottle={1}
      onScroll={follow}
      onMomentumScrollEnd={onRest}
      contentContainerStyle={{ paddingHorizontal: inset }}
    >
      {children.map((card, index) => (
        <View key={index} style={{ width: interval }}>
          {card}
        </View>
      ))}
    </ScrollView>
  );
};
