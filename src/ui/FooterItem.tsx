import { useMemo } from 'react';
import { StyleSheet, View, type GestureResponderEvent } from 'react-native';
import { QM_GREEN } from '../core/colors';
import type { IconFactory } from '../icons/svg';
import type { FontAwesomeName } from './FontIcon';
import { IconButton } from './IconButton';
import { hiddenWhen } from './Layer';

type Press = (event: GestureResponderEvent) => void;

type Properties = {
  /** Not drawn: screen readers say it. */
  label: string;
  icon?: FontAwesomeName;
  svgFunction?: IconFactory;
  iconSize?: number;
  /** A button that is not keeps its place, so that the others do not move. */
  active?: boolean;
  onPress?: Press;
  onPressIn?: Press;
  onPressOut?: Press;
};

/** A button of a `TabFooter`. */
export const FooterItem = ({ label, icon, svgFunction, iconSize = 42, active = true, ...touch }: Properties) => {
  const drawn = useMemo(() => svgFunction?.(QM_GREEN), [svgFunction]);
  return (
    <View style={!active && styles.hidden} {...hiddenWhen(!active)}>
      <IconButton
        iconName={icon}
        iconColor={QM_GREEN}
        iconSize={iconSize}
        svgFunction={drawn}
        svgWidth={iconSize}
        svgHeight={iconSize}
        accessibilityLabel={label}
        disabled={!active}
        btnStyle={styles.item}
        {...touch}
      />
    </View>
  );
};

const styles = StyleSheet.create({ item: { width: 60 }, hidden: { opacity: 0 } });
