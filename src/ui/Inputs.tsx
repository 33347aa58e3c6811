/*
 * Draws text fields inside a frame that takes taps for the field and changes colour with the
 * focus. `Base` does the drawing and keeps only the focus as state; the text belongs to the owner,
 * comes in as `value` and goes out through `onChange`. `Default`, `Search` and `Filter` are `Base`
 * with a different suffix, chosen at each render by whether there is text. Clearing is therefore
 * just a report of an empty string: the field empties when the owner passes that back.
 */
import { useRef, useState, type ReactNode, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import {
  StyleSheet,
  Text,
  TextInput,
  View,
  type BlurEvent,
  type FocusEvent,
  type StyleProp,
  type TextInputProps,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { QM_WHITE } from '../core/colors';
import { clearTextIcon, filterIcon, searchIcon } from '../icons/firstPage';
import { keepsFocus } from '../platform/focus';
import { FontIcon } from './FontIcon';
import { IconButton } from './IconButton';
import { SvgUri } from './SvgUri';
import { centeredRow, colors, font, INPUT_MIN_HEIGHT, noFocusRing, textBaseSize, touchTarget } from './styles';
import { fromStart, mirrored, turned } from './turned';

/**
 * The clear, search and filter icons share one size, because they take turns in the same place.
 */
const ICON = 28;

/**
 * `onChange` gets the text itself rather than React Native's event, so the native props for it are
 * left out. `style` goes to the frame, `inputStyle` to the text.
 */
export type BaseProps = Omit<TextInputProps, 'onChange' | 'onChangeText' | 'style'> & {
  ref?: Ref<TextInput>;
  onChange?: (text: string) => void;
  label?: string;
  labelSize?: number;
  /** What is wrong with the text, in words. */
  error?: string;
  prefix?: ReactNode;
  suffix?: ReactNode;
  style?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
};

/**
 * Serves both kinds of ref. What a callback ref returns is passed on, because React takes a
 * returned function as the cleanup to run on detaching.
 */
const hand = <T,>(ref: Ref<T> | undefined, value: T | null) => {
  if (typeof ref === 'function') return ref(value);
  if (ref) ref.current = value;
};

/** A field in its frame; a tap anywhere on the frame starts editing. */
export const Base = ({
  ref,
  onChange,
  label,
  labelSize,
  error,
  prefix,
  suffix,
  style,
  inputStyle,
  onFocus,
  onBlur,
  ...field
}: BaseProps) => {
  const input = useRef<TextInput>(null);
  const [focused, setFocused] = useState(false);
  // The element is wanted twice: by the frame, which focuses it on a tap, and by the owner through
  // its own `ref`.
  const setInput = (element: TextInput | null) => {
    input.current = element;
    return hand(ref, element);
  };

  // React Native asks the deepest view first whether it wants a touch, so buttons and text keep
  // theirs and the frame gets the rest. Inside, `field` is spread after the defaults but before
  // the wired props: an owner can turn `autoCorrect` on, but cannot cut off `onChangeText` or the
  // focus state.
  return (
    <View
      {...keepsFocus}
      style={[styles.frame, focused && styles.focused, style]}
      onStartShouldSetResponder={() => true}
      onResponderRelease={() => input.current?.focus()}
    >
      {prefix}
      <View style={styles.column}>
        {(label || error) && (
          <View style={styles.head}>
            <Text
              numberOfLines={1}
              ellipsizeMode="middle"
              style={[styles.label, labelSize !== undefined && { fontSize: labelSize }, error ? styles.besideProblem : undefined]}
            >
              {label}
            </Text>
            {error && (
              <View style={styles.problem} accessibilityLiveRegion="polite">
                <Text style={styles.error}>{error}</Text>
                <FontIcon name="warning" size={16} color={colors.warningIcon} />
              </View>
            )}
          </View>
        )}
        <TextInput
          ref={setInput}
          autoCorrect={false}
          underlineColorAndroid="rgba(0,0,0,0)"
          placeholderTextColor="grey"
          aria-label={label || field.placeholder}
          {...field}
          onChangeText={onChange}
          style={[styles.text, fromStart(), inputStyle]}
          onFocus={(event: FocusEvent) => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event: BlurEvent) => {
            setFocused(false);
            onBlur?.(event);
          }}
        />
      </View>
      {suffix}
    </View>
  );
};

export const ClearButton = ({ onPress, size = ICON }: { onPress?: () => void; size?: number }) => {
  const { t } = useTranslation();
  return (
    <IconButton
      svgFunction={clearTextIcon()}
      svgWidth={size}
      svgHeight={size}
      btnStyle={[accessory, turned()]}
      onPress={onPress}
      accessibilityLabel={t('common:actions:clear')}
    />
  );
};

/**
 * Gives undefined for an empty text, so that `??` can put another suffix there. With `value &&
 * ...` the empty string itself would get past `??`, and the search mark would not appear.
 */
const clearOf = ({ value, onChange }: BaseProps) => (value ? <ClearButton onPress={() => onChange?.('')} /> : undefined);

const Default = ({ clearable = true, ...input }: BaseProps & { clearable?: boolean }) => (
  <Base suffix={clearable && clearOf(input)} {...input} />
);

const SearchMark = () => (
  <View style={accessory}>
    <SvgUri width={ICON} height={ICON} svgXmlData={searchIcon(QM_WHITE)} />
  </View>
);
const Search = (input: BaseProps) => <Base suffix={clearOf(input) ?? <SearchMark />} {...input} />;

const FilterButton = ({ onPress }: { onPress?: () => void }) => {
  const { t } = useTranslation();
  return (
    <IconButton
      svgFunction={filterIcon()}
      svgWidth={ICON}
      svgHeight={ICON}
      btnStyle={[accessory, mirrored()]}
      onPress={onPress}
      accessibilityLabel={t('common:actions:filter')}
    />
  );
};
/**
 * While there is text the clear button holds the place, so the filter can be reached from here
 * only when the field is empty.
 */
const Filter = ({ onFilterPress, ...input }: BaseProps & { onFilterPress?: () => void }) => (
  <Base suffix={clearOf(input) ?? <FilterButton onPress={onFilterPress} />} {...input} />
);

/** Text fields. An explicit `suffix` stands in place of the built-in one. */
export const Inputs = { Base, Default, Search, Filter, ClearButton };
export { Default, Filter, Search };

/** A finger needs more room than the frame leaves, so the target reaches over its padding. */
export const accessory = { ...touchTarget, marginVertical: -6, paddingHorizontal: 5 } satisfies ViewStyle;

/**
 * The frame's padding of 5 and border of 1 add up to the 6 by which `accessory` reaches out above
 * and below; change them together.
 */
const styles = StyleSheet.create({
  // All of the frame takes the finger.
  frame: {
    ...centeredRow,
    minHeight: 44,
    padding: 5,
    borderWidth: 1,
    borderColor: colors.border.LIGHT,
    backgroundColor: colors.background,
  },
  focused: { borderColor: colors.border.DARK, backgroundColor: colors.backgroundFocused },
  // A long text scrolls where the frame has no room for all of it.
  column: { flex: 1, maxHeight: '100%' },
  head: { ...centeredRow, justifyContent: 'space-between' },
  label: { flexShrink: 1, paddingHorizontal: 5, color: colors.heading, ...font.BOLD, fontSize: 14 },
  // A short label stays whole; the words beside it take another line.
  besideProblem: { flexShrink: 0, maxWidth: '60%' },
  // Red is readable on black, not on the grey of a frame that has the focus.
  problem: { ...centeredRow, flexShrink: 1, gap: 5, paddingHorizontal: 5, borderRadius: 4, backgroundColor: '#000' },
  error: { flexShrink: 1, color: colors.warningText, ...font.BOLD, fontSize: 13 },
  text: {
    flexShrink: 1,
    minHeight: INPUT_MIN_HEIGHT,
    paddingVertical: 0,
    paddingHorizontal: 5,
    ...noFocusRing,
    color: '#f0f0f0',
    ...font.REGULAR,
    fontSize: textBaseSize,
  },
});
