import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState, type ReactNode, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, TextInput, type SubmitBehavior, type TextInputProps, type TextStyle } from 'react-native';
import { selectText } from '../platform/focus';
import type { FontAwesomeName } from './FontIcon';
import { IconButton } from './IconButton';
import { accessory, Base, ClearButton, type BaseProps } from './Inputs';
import { Spinner } from './Spinner';
import { colors, INPUT_MIN_HEIGHT } from './styles';
import type { Validator } from './validators';

const FOCUS_DELAY_MS = 300;

export type TextBoxHandle = {
  get value(): string;
  set value(text: string | undefined);
  /** What the validators say. */
  readonly error: string | undefined;
  clearText: () => void;
  /** Waits a moment, until what has just been opened stands still. */
  focus: () => void;
  /** For a box that has been there all along: what is typed next must not get lost. */
  focusAtOnce: () => void;
  blur: () => void;
  onBlur: () => void;
};

type SubmitEvent = Parameters<NonNullable<TextInputProps['onSubmitEditing']>>[0];

type Properties = Pick<
  TextInputProps,
  | 'autoCapitalize'
  | 'autoComplete'
  | 'editable'
  | 'keyboardType'
  | 'maxLength'
  | 'multiline'
  | 'onContentSizeChange'
  | 'placeholder'
  | 'readOnly'
  | 'returnKeyLabel'
  | 'returnKeyType'
  | 'secureTextEntry'
> &
  Pick<BaseProps, 'label' | 'labelSize' | 'style'> & {
    ref?: Ref<TextBoxHandle>;
    /** The box keeps its text by itself; a change of this replaces it. */
    defaultValue?: string;
    onChange?: (text: string) => void;
    onBlur?: () => void;
    onSubmit?: (event?: SubmitEvent) => void;
    /** The keyboard's submit key submits too. */
    onSubmitEditing?: boolean;
    blurOnSubmit?: boolean;
    submitIcon?: FontAwesomeName;
    clearable?: boolean;
    renderSuffix?: () => ReactNode;
    loading?: boolean;
    validators?: Validator[];
    /** Shown while no validator fails. */
    error?: string;
    /** Selected when the box takes the focus; without it the caret goes to the end. */
    selection?: { start: number; end?: number };
    minHeight?: number;
    /** Stays focused when the keyboard hides. */
    ignoreKeyboardLayout?: boolean;
  };

/** The text box of forms: keeps its text, and says in words why it is refused. */
export const LegacyTextBox = (properties: Properties) => {
  const { ref, defaultValue = '', validators, loading = false, onChange, onSubmit, selection, minHeight = INPUT_MIN_HEIGHT } = properties;
  const { label, labelSize, style, placeholder, autoCapitalize, autoComplete, keyboardType } = properties;
  const { returnKeyLabel, returnKeyType, secureTextEntry } = properties;
  const { multiline = false, blurOnSubmit = false, onContentSizeChange, ignoreKeyboardLayout } = properties;
  const { t } = useTranslation();
  const input = useRef<TextInput>(null);
  const pendingFocus = useRef<ReturnType<typeof setTimeout>>(undefined);

  const [text, setText] = useState(defaultValue);
  const [lastDefault, setLastDefault] = useState(defaultValue);
  if (defaultValue !== lastDefault) {
    setLastDefault(defaultValue);
    setText(defaultValue);
  }
  const error = validators?.find(({ condition }) => !condition(text))?.reason;

  const change = (next: string) => {
    onChange?.(next);
    setText(next);
  };
  const blur = () => input.current?.blur();

  useImperativeHandle(ref, () => ({
    get value(): string {
      return text;
    },
    set value(next: string | undefined) {
      change(next ?? '');
    },
    error,
    clearText: () => change(''),
    focusAtOnce: () => input.current?.focus(),
    focus: () => {
      if (loading || pendingFocus.current) return;
      pendingFocus.current = setTimeout(() => {
        pendingFocus.current = undefined;
        input.current?.focus();
      }, FOCUS_DELAY_MS);
    },
    blur,
    onBlur: blur,
  }));
  useEffect(() => () => clearTimeout(pendingFocus.current), []);

  const onKeyboardHidden = useEffectEvent(() => void (ignoreKeyboardLayout || blur()));
  useEffect(() => {
    const listener = Keyboard.addListener('keyboardDidHide', () => onKeyboardHidden());
    return () => listener.remove();
  }, []);

  /** The keyboard stays open for the field that takes over. */
  const leadsOn = returnKeyType === 'next';
  const select = () => {
    const start = selection?.start ?? text.length;
    if (input.current) selectText(input.current, start, selection?.end ?? start);
  };
  const submitByKey = (event: SubmitEvent) => {
    if (properties.onSubmitEditing) onSubmit?.(event);
    if (!leadsOn) blur();
  };
  const submitByButton = () => {
    onSubmit?.();
    if (blurOnSubmit) blur();
  };

  const suffix = () => {
    if (properties.renderSuffix) return properties.renderSuffix();
    if (loading) return <Spinner size="small" color={colors.loader} style={accessory} />;
    if (properties.submitIcon) {
      const icon = { iconName: properties.submitIcon, iconSize: 24, iconColor: colors.heading };
      return <IconButton {...icon} btnStyle={accessory} onPress={submitByButton} accessibilityLabel={t('common:actions:submit')} />;
    }
    return properties.clearable && text ? <ClearButton onPress={() => change('')} /> : null;
  };
  const whenDone = leadsOn ? 'submit' : 'blurAndSubmit';
  const submitBehavior: SubmitBehavior = blurOnSubmit || !multiline ? whenDone : 'newline';

  return (
    <Base
      label={label}
      labelSize={labelSize}
      style={style}
      placeholder={placeholder}
      autoCapitalize={autoCapitalize}
      autoComplete={autoComplete}
      keyboardType={keyboardType}
      returnKeyLabel={returnKeyLabel}
      returnKeyType={returnKeyType}
      secureTextEntry={secureTextEntry}
      multiline={multiline}
      submitBehavior={submitBehavior}
      onContentSizeChange={onContentSizeChange}
      error={error || properties.error}
      ref={input}
      value={text}
      onChange={change}
      suffix={suffix()}
      maxLength={properties.maxLength || undefined}
      editable={!loading && !properties.readOnly && properties.editable !== false}
      // A browser does not know submitBehavior.
      blurOnSubmit={submitBehavior === 'blurAndSubmit'}
      onSubmitEditing={submitByKey}
      onFocus={select}
      onBlur={() => properties.onBlur?.()}
      inputStyle={[{ minHeight }, multiline && growing]}
    />
  );
};

/** Android's field grows and shrinks with its text by itself; a browser has to be told. */
const growing = { fieldSizing: 'content' } as TextStyle;
