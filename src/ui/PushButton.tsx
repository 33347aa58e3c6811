/*
 * Draws a button whose four faces lie on top of each other and are swapped by fading. The owner
 * drives them through the ref: its calls start animations on values that live as long as the
 * button, mostly without a new render. React state holds only what changes the tree: the measured
 * width, whether the button is switched off and whether the spinner is mounted.
 */
import { memo, useImperativeHandle, useMemo, useState, type ReactNode, type Ref } from 'react';
import {
  Animated,
  Easing,
  Pressable,
  StyleSheet,
  Text,
  View,
  useWindowDimensions,
  type LayoutChangeEvent,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import type { Theme } from '../core/themes';
import { mapValues } from '../core/utils';
import { cancelIcon, confirmIcon } from '../icons/firstPage';
import type { IconFactory } from '../icons/svg';
import { nativeDriver } from '../platform/animation';
import { isRightToLeft } from '../platform/direction';
import { FontIcon, type FontAwesomeName } from './FontIcon';
import { Spinner } from './Spinner';
import { SvgUri } from './SvgUri';
import { mockLoadingEase } from './mockLoadingEase';
import { centeredRow, cover, font, fullWidth, iconBaseSize, textBaseSize } from './styles';

/**
 * Grows with the letters when there is text: at a font scale of 1.5 the face is 75 high, and the
 * button 77 with its ledge.
 */
const FACE_HEIGHT = 50;
const LEDGE = 2;
const EDGE = '#ccc';
/**
 * More than `LEDGE`, so a pressed face covers the ledge and ends 1.5 below it.
 */
const PRESSED = 3.5;

/**
 * Slow at the start and fast at the end, the form that `Easing.out` and `Easing.inOut` expect to
 * be given.
 */
const ease = Easing.bezier(0.42, 0, 1, 1);

export type PushButtonHandle = {
  /** The four faces. A button never changes its face by itself. */
  default: () => void;
  success: () => void;
  failure: () => void;
  /**
   * The delay, in milliseconds, holds back only the spinner; the face before it starts to fade at
   * once.
   */
  spinner: (delay: number) => void;
  hideAllLabels: () => void;
  /** Fills the bar behind the label almost whole in this time. */
  mockLoad: (duration: number) => void;
  disable: () => void;
  enable: () => void;
};

type Properties = {
  ref?: Ref<PushButtonHandle>;
  theme: Theme;
  text?: string;
  /** Stands before the text. */
  label?: string;
  icon?: FontAwesomeName;
  /** Draws an icon after the text, in the button's colour. */
  svgFunction?: IconFactory;
  iconColor?: string;
  iconSize?: number;
  textSize?: number;
  textStyles?: StyleProp<TextStyle>;
  leftAlign?: boolean;
  /** Without the ledge below its face. */
  recessed?: boolean;
  /**
   * Replaces the look of the plate, is laid over that of the face, and takes away the hairline at
   * the bottom.
   */
  buttonStyle?: StyleProp<ViewStyle>;
  borderStyle?: StyleProp<ViewStyle>;
  /** When given it wins over `disable()` and `enable()`. */
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  /** What screen readers say; the texts of the button when absent. */
  accessibilityLabel?: string;
  onPress?: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
};

const createMotion = () => {
  const value = (start: number) => new Animated.Value(start);
  // Opacities. The button starts with its default face in sight.
  const labels = { default: value(1), success: value(0), spinner: value(0), failure: value(0) };
  const pressDistance = value(0);
  const progress = value(0);
  // An animation started on a value ends the one that was running on it, so quick calls in a row
  // don't fight each other.
  const move = (moved: Animated.Value, toValue: number, duration: number, easing = Easing.inOut(ease), delay = 0) =>
    Animated.timing(moved, { toValue, duration, easing, delay, useNativeDriver: nativeDriver }).start();

  const hideAllLabels = () => Object.values(labels).forEach((label) => move(label, 0, 200));
  // The order matters: the label asked for is faded out with the rest, and its second animation
  // then replaces that. With a delay of 500 the old face is gone after 200 ms, and the spinner is
  // fully there after 800.
  const show = (label: Animated.Value, delay?: number) => {
    hideAllLabels();
    move(label, 1, 300, undefined, delay);
  };
  return {
    labels,
    pressDistance,
    progress,
    pressIn: () => move(pressDistance, PRESSED, 25, Easing.out(ease)),
    pressOut: () => move(pressDistance, 0, 200),
    handle: {
      hideAllLabels,
      default: () => show(labels.default),
      success: () => show(labels.success),
      failure: () => show(labels.failure),
      spinner: (delay: number) => show(labels.spinner, delay),
      mockLoad: (duration: number) => move(progress, 0.95, duration, mockLoadingEase),
    },
  };
};

/** The button of most screens. Its screen shows work, success and failure in place of the label. */
export const PushButton = memo(({ ref, theme, disabled, style, onPress, onLayout, ...look }: Properties) => {
  // Passed as a function so that the values are made once; new ones on a later render would throw
  // away running animations.
  const [motion] = useState(createMotion);
  // Unknown until the first layout. The loading bar waits for it, as it needs the width to hide
  // itself.
  const [width, setWidth] = useState<number>();
  const [switchedOff, setSwitchedOff] = useState(false);
  /** Only then there is a progress that a screen reader can speak of. */
  const [works, setWorks] = useState(false);
  // With `??` even `disabled={false}` wins, and `disable()` then has no effect.
  const isDisabled = disabled ?? switchedOff;
  const { text, label, recessed, buttonStyle, borderStyle } = look;
  const { fontScale } = useWindowDimensions();
  // Large letters need a higher button; icons keep their size.
  const height = FACE_HEIGHT * (text || label ? Math.max(fontScale, 1) : 1);

  useImperativeHandle(ref, () => {
    // These two take a time and are treated apart. What is left, `hideAllLabels` included, also
    // unmounts the spinner.
    const { spinner, mockLoad, ...rest } = motion.handle;
    const faces = mapValues(rest, (show) => () => {
      setWorks(false);
      show();
    });
    // Mounts the spinner before its face fades in. `mockLoad` doesn't pass through here, so the
    // bar alone mounts none.
    const begin = (start: (ms: number) => void) => (ms: number) => {
      setWorks(true);
      start(ms);
    };
    const enable = (on: boolean) => () => setSwitchedOff(!on);
    return { ...faces, spinner: begin(spinner), mockLoad, disable: enable(false), enable: enable(true) };
  }, [motion]);

  const recordWidth = (event: LayoutChangeEvent) => {
    setWidth(event.nativeEvent.layout.width);
    onLayout?.(event);
  };

  return (
    <View style={[style, isDisabled && styles.disabled]} onLayout={recordWidth}>
      <Pressable
        role="button"
        aria-label={look.accessibilityLabel ?? [label, text].filter(Boolean).join(' ')}
        aria-disabled={isDisabled}
        disabled={isDisabled}
        onPressIn={motion.pressIn}
        onPressOut={motion.pressOut}
        onPress={onPress}
        style={{ height: recessed ? height : height + LEDGE }}
      >
        <View style={buttonStyle ?? [styles.plate, { height }]} />
        <Animated.View
          style={[
            styles.face,
            { height, transform: [{ translateY: motion.pressDistance }] },
            buttonStyle ?? { backgroundColor: theme.modalColor },
          ]}
        >
          {width !== undefined && <LoadingBar progress={motion.progress} width={width} />}
          <Label opacity={motion.labels.default} leftAlign={look.leftAlign}>
            <DefaultLabel theme={theme} {...look} />
          </Label>
          <Label opacity={motion.labels.success} leftAlign={look.leftAlign}>
            <SvgUri width={16} height={16} svgXmlData={confirmIcon('#00ff00')} />
          </Label>
          <Label opacity={motion.labels.spinner} leftAlign={look.leftAlign}>
            {works && <Spinner size="small" color={theme.iconColor} />}
          </Label>
          <Label opacity={motion.labels.failure} leftAlign={look.leftAlign}>
            <SvgUri width={16} height={16} svgXmlData={cancelIcon('#ff0000')} />
          </Label>
          <View style={[styles.border, borderStyle]} pointerEvents="none" />
        </Animated.View>
        {!buttonStyle && <View style={styles.hairline} />}
      </Pressable>
    </View>
  );
});
PushButton.displayName = 'PushButton';

/**
 * The bar is as wide as the face and slides in from the side where reading starts; the face clips
 * what is outside. For a width of 200 it moves from -200 to -10 at a progress of 0.95. Moving it,
 * unlike changing its width, also works with the native driver.
 */
const LoadingBar = ({ progress, width }: { progress: Animated.Value; width: number }) => {
  const hidden = isRightToLeft() ? width : -width;
  const translateX = progress.interpolate({ inputRange: [0, 1], outputRange: [hidden, 0] });
  return <Animated.View style={[cover, styles.bar, { transform: [{ translateX }] }]} />;
};

/**
 * Every face stays mounted and fills the same place; only the opacity tells which one is seen.
 */
const Label = ({ opacity, leftAlign, children }: { opacity: Animated.Value; leftAlign?: boolean; children: ReactNode }) => (
  <Animated.View style={[styles.label, leftAlign && styles.leftAlign, { opacity }]}>{children}</Animated.View>
);

type Look = Pick<
  Properties,
  'theme' | 'text' | 'label' | 'leftAlign' | 'icon' | 'svgFunction' | 'iconColor' | 'iconSize' | 'textSize' | 'textStyles'
>;
/**
 * `iconColor` colours the text as well as both icons; without it each falls back to its own colour
 * of the theme.
 */
const DefaultLabel = ({
  theme,
  text,
  label,
  leftAlign,
  icon,
  svgFunction,
  iconColor,
  iconSize = iconBaseSize,
  textSize = textBaseSize,
  textStyles,
}: Look) => {
  // The gap is there only beside a text, so an icon that stands alone remains centred.
  const beforeText = text ? styles.beforeText : undefined;
  const textAlign = leftAlign ? undefined : 'center';
  // Draws the icon again only for another colour or function; a function created on each render
  // would defeat this.
  const drawn = useMemo(() => svgFunction?.(iconColor ?? theme.iconColor), [svgFunction, iconColor, theme.iconColor]);
  return (
    <>
      {icon && <FontIcon name={icon} size={iconSize} color={iconColor ?? theme.iconColor} style={beforeText} />}
      <Text
        numberOfLines={2}
        style={[styles.text, { color: iconColor ?? theme.textColor.PRIMARY, fontSize: textSize, textAlign }, textStyles]}
      >
        {label && <Text style={styles.prefix}>{label} </Text>}
        {text}
      </Text>
      {drawn && <SvgUri width={iconSize} height={iconSize} svgXmlData={drawn} style={text ? styles.afterText : undefined} />}
    </>
  );
};

/**
 * `plate` hangs from the bottom and `face` from the top of a box that is `LEDGE` higher than
 * either, which is what leaves the ledge in sight.
 */
const styles = StyleSheet.create({
  disabled: { opacity: 0.3 },
  plate: { ...fullWidth, bottom: 0, backgroundColor: EDGE },
  face: { ...fullWidth, top: 0, overflow: 'hidden' },
  hairline: { ...fullWidth, bottom: 0, height: StyleSheet.hairlineWidth, backgroundColor: EDGE },
  bar: { backgroundColor: '#393939' },
  label: { ...cover, ...centeredRow, justifyContent: 'center', paddingHorizontal: 10 },
  leftAlign: { justifyContent: 'flex-start' },
  border: { ...cover, borderWidth: StyleSheet.hairlineWidth, borderColor: EDGE },
  text: { flexShrink: 1, ...font.REGULAR },
  prefix: { color: QM_LIGHT_GREEN },
  beforeText: { marginEnd: 10 },
  afterText: { marginStart: 10 },
});
