/*
 * Draws one tab of the tab bar and moves it down while its route is selected. Selection and
 * highlight come from the store through the predicates in `./tabs`: the first drives one animated
 * value, from which the button's position, the tint's opacity and the icon's offset all follow,
 * and the second picks the colour. Touches go to the handlers of whoever renders the button.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, Pressable, StyleSheet } from 'react-native';
import { QM_GREEN, QM_ORANGE } from '../core/colors';
import { nativeDriver } from '../platform/animation';
import { useSelect } from '../store/hooks';
import { SvgUri } from '../ui/SvgUri';
import { cover, keepsColors, TAB_BAR_HEIGHT } from '../ui/styles';
import { isHighlighted, isSelected, type Tab } from './tabs';

/** How far a selected tab comes down; only then its upper edge can be seen. */
const DROP = 5;
const MOVE_MS = 100;

type Properties = { tab: Tab; onPressIn: () => void; onPress: () => void; onLongPress: () => void };

export const TabBarButton = ({ tab, ...touch }: Properties) => {
  const { t } = useTranslation();
  const selected = useSelect((state) => isSelected(state, tab.route));
  const highlighted = useSelect((state) => isHighlighted(state, tab.route));
  // Created once, with the place that fits the first render: a tab that is already selected when
  // it mounts starts lowered instead of sliding there.
  const [selection] = useState(() => new Animated.Value(selected ? DROP : 0));

  useEffect(() => {
    Animated.timing(selection, { toValue: selected ? DROP : 0, duration: MOVE_MS, useNativeDriver: nativeDriver }).start();
  }, [selected, selection]);

  // Derives other ranges from the same travel, so that nothing can run out of step with the
  // movement. Halfway, at 2.5, the tint has an opacity of 0.175 and the icon an offset of 3.5.
  const between = (outputRange: [number, number]) => selection.interpolate({ inputRange: [0, DROP], outputRange });
  const colour = highlighted ? QM_ORANGE : QM_GREEN;
  const label = t(tab.label);
  return (
    <Pressable
      role="tab"
      aria-selected={selected}
      aria-label={highlighted ? `${label}, ${t('mobile:newContent')}` : label}
      style={styles.slot}
      {...touch}
    >
      <Animated.View style={[styles.button, { transform: [{ translateY: selection }] }]}>
        <Animated.View style={[cover, keepsColors, { backgroundColor: colour, opacity: between([0, 0.35]) }]} />
        <Animated.View style={[styles.edge, { backgroundColor: colour }]} />
        <Animated.View style={{ transform: [{ translateY: between([5, 2]) }] }}>
          <SvgUri width={40} height={40} svgXmlData={tab.icon(colour)} />
        </Animated.View>
      </Animated.View>
    </Pressable>
  );
};

/**
 * The slot clips what sticks out of it. At rest the button sits 5 and a hairline too high, which
 * hides its edge of height 5; moving down by 5 brings the edge into view.
 */
const styles = StyleSheet.create({
  slot: { flex: 1, minWidth: '20%', height: TAB_BAR_HEIGHT, overflow: 'hidden' },
  button: {
    height: TAB_BAR_HEIGHT,
    marginTop: -DROP - StyleSheet.hairlineWidth,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  edge: { position: 'absolute', top: 0, start: 0, end: 0, height: DROP },
});
