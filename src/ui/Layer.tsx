import { useEffect, useRef, useState, type ReactNode } from 'react';
import { View, type StyleProp, type ViewProps, type ViewStyle } from 'react-native';
import { holdFocus } from '../platform/focus';
import { useBackKey } from './backKey';
import { cover, noFocusRing, topLeft } from './styles';

/**
 * Keeps fingers, the Tab key and screen readers out of what something else covers. A phone mounts no view that only lays out others: one
 * that became more with this would take all that it holds out of the window and put it back, a map, a film and the live camera too.
 */
export const hiddenWhen = (covered: boolean): ViewProps => ({
  'aria-hidden': covered,
  collapsable: false,
  ...(covered && { pointerEvents: 'none' }),
  inert: covered,
});

/** A component of its own, before the content: handlers of the content are registered later, and so are asked first. */
const BackKeyHandler = ({ onBack, isFirst }: { onBack?: () => void; isFirst: boolean }) => {
  useBackKey(onBack, isFirst);
  return null;
};

const HURRY_MS = 300;
/** On a phone a button of any box below counts as one beside it, and some have this height. */
const shield = { ...cover, zIndex: 1 };
const take = () => true;

/** Takes the second tap of a hurried hand: it was not meant for what the first one has opened. */
export const Shield = () => {
  const [up, setUp] = useState(true);
  useEffect(() => {
    const timer = setTimeout(setUp, HURRY_MS, false);
    return () => clearTimeout(timer);
  }, []);
  return up && <View onStartShouldSetResponder={take} style={shield} />;
};

type Properties = {
  /** Without it the back key does nothing; it never reaches what lies below. */
  onBack?: () => void;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  /** Something more urgent lies over it. */
  covered?: boolean;
  /** It lies over all that may still open, too. */
  isOnTop?: boolean;
  children?: ReactNode;
};

/** Lies over everything before it, and takes the back key and the keyboard's focus while it is there. */
export const Layer = ({ onBack, style, accessibilityLabel, covered = false, isOnTop = false, children }: Properties) => {
  const start = useRef<View>(null);
  useEffect(() => holdFocus(start.current), []);

  return (
    <View
      role={isOnTop ? 'alertdialog' : 'dialog'}
      aria-modal
      aria-label={accessibilityLabel}
      style={[cover, style]}
      {...hiddenWhen(covered)}
    >
      {/* Not the layer itself: a browser breaks off the first drag on something when what lies around it loses the focus. */}
      <View ref={start} tabIndex={-1} style={[topLeft, noFocusRing]} />
      <BackKeyHandler onBack={onBack} isFirst={isOnTop} />
      {children}
      <Shield key={accessibilityLabel} />
    </View>
  );
};
