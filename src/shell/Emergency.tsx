/*
 * Shows a button that calls for help once it has been held for two seconds, with a bar that fills
 * meanwhile. Pressing starts the bar and a timer, and the timer dispatches the call. The release
 * stops both, then either reports through onSent or shows the hint to hold longer. Timer and sent
 * flag are refs, because press and release share them and neither needs a redraw.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, Easing, Pressable, StyleSheet, Text } from 'react-native';
import { callForHelp } from '../data/alerts/callForHelp';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { ShellIcons } from '../icons/shell';
import { nativeDriver } from '../platform/animation';
import { cover, font, MOVING_RETENTION } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { UrgentText } from '../ui/Urgent';
import { held, useHold } from './useHold';

/** So long that nobody raises an emergency by accident. */
const HOLD_MS = 2000;

/**
 * Width and height of the sign at either end; fontSize takes two of them off the width.
 */
const SIGN = 48;

/** The longest word has to fit between the signs, whatever the language and the phone. */
const fontSize = (text: string, width: number) => {
  const longest = Math.max(...text.split(' ').map((word) => word.length));
  // The 56 is what else the button uses up: borders 24, padding 16 and two gaps 16. Each letter is
  // reckoned at 0.72 of the font size, so nine letters at a width of 300 give 148 / 6.48, about
  // 22.8. Before the first layout the width is 0 and the result negative, which the lower limit
  // turns into 12.
  return Math.max(12, Math.min(32, (width - 2 * SIGN - 56) / (0.72 * longest)));
};

/** Held down, it calls for help in the active workspace. */
export const Emergency = ({ isShown, onSent }: { isShown: boolean; onSent: () => unknown }) => {
  const { t } = useTranslation();
  const enabled = useSelect((current) => current.emergencyAlert.enabled);
  const isCalling = useSelect((current) => current.emergencyAlert.calling.length > 0);
  const [width, setWidth] = useState(0);
  const [progress] = useState(() => new Animated.Value(0));
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isSent = useRef(false);
  const [wasShort, setShort] = useState(false);
  // Done while rendering, not in an effect: the hint goes as soon as the panel is closed and does
  // not greet whoever opens it next.
  if (wasShort && !isShown) setShort(false);

  // Starting an animation ends the one already running on the same value, so a release runs the
  // bar back from wherever it stands.
  const fill = (toValue: number, duration: number) =>
    Animated.timing(progress, { toValue, duration, easing: Easing.linear, useNativeDriver: nativeDriver }).start();
  const hold = useHold(
    () => {
      fill(1, HOLD_MS);
      setShort(false);
      // Without this reset a short press after a sent call would count as sent and call onSent
      // again.
      isSent.current = false;
      timer.current = setTimeout(() => {
        dispatch(callForHelp());
        isSent.current = true;
      }, HOLD_MS);
    },
    () => {
      // Before the two seconds are over this is what prevents the call; afterwards the timer has
      // fired and there is nothing left to clear.
      clearTimeout(timer.current);
      fill(0, 150);
      // Not before: the finger would lift from whatever lies below the panel, and press it.
      if (isSent.current) onSent();
      else setShort(true);
    },
  );
  if (!enabled) return null;
  const text = t('controlCenter:button:emergency');
  const sign = <SvgUri width={SIGN} height={SIGN} svgXmlData={ShellIcons.emergencySign()} />;
  return (
    <>
      <Pressable
        role="button"
        pressRetentionOffset={MOVING_RETENTION}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={[held, styles.button]}
        {...hold}
        // A browser does not count a tap as a hold, nor does a screen reader hold anything.
        onPress={() => setShort(true)}
      >
        <Animated.View style={[cover, styles.progress, { transform: [{ scaleX: progress }] }]} />
        {sign}
        <Text maxFontSizeMultiplier={1} style={[styles.text, { fontSize: fontSize(text, width) }]}>
          {text}
        </Text>
        {sign}
      </Pressable>
      {wasShort && <UrgentText style={styles.waiting}>{t('emergencyAlert:hold')}</UrgentText>}
      {isCalling && <UrgentText style={styles.waiting}>{t('emergencyAlert:notSent')}</UrgentText>}
    </>
  );
};

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    height: 90,
    margin: 15,
    paddingHorizontal: 8,
    borderWidth: 12,
    borderColor: '#8b0000',
    borderRadius: 15,
    backgroundColor: '#ff0000',
    overflow: 'hidden',
  },
  waiting: { marginHorizontal: 15, color: '#fff', ...font.BOLD, fontSize: 17, textAlign: 'center' },
  progress: { backgroundColor: '#8b0000' },
  text: { flexShrink: 1, color: '#fff', ...font.BOLD, textAlign: 'center' },
});
