import { useEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewProps, type ViewStyle } from 'react-native';
import { holdFocus } from '../platform/focus';
import { useBackKey } from './backKey';
import { cover } from './styles';

/** Keeps the Tab key and screen readers out of what something else covers. */
export const hiddenWhen = (covered: boolean): ViewProps => ({
  importantForAccessibility: covered ? 'no-hide-descendants' : 'auto',
  ...{ inert: covered },
});

/** A component of its own, before the content: handlers of the content are registered later, and so are asked first. */
const BackKeyHandler = ({ onBack }: { onBack?: () => void }) => {
  useBackKey(onBack);
  return null;
};

type Properties = {
  /** Without it the back key does nothing; it never reaches what lies below. */
  onBack?: () => void;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  children?: ReactNode;
};

/** Lies over everything before it, and takes the back key and the keyboard's focus while it is there. */
export const Layer = ({ onBack, style, accessibilityLabel, children }: Properties) => {
  const view = useRef<View>(null);
  useEffect(() => holdFocus(view.current), []);

  return (
    <View ref={view} role="dialog" aria-modal aria-label={accessibilityLabel} tabIndex={-1} style={[cover, styles.layer, style]}>
      <BackKeyHandler onBack={onBack} />
      {children}
    </View>
  );
};

const styles = StyleSheet.create({ layer: { outlineWidth: 0 } });
