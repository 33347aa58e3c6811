/*
 * Draws a text box with cancel and confirm buttons; a request that is not of the type `input` also
 * gets a scan button. The text is not kept in state here but in the box, behind the `box` handle.
 * Confirming passes that handle to `onSubmit`, which has to read it and decide whether to close.
 */
import { useEffect, useLayoutEffect, useRef, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { qrCodeIcon } from '../../icons/firstPage';
import { ConfirmCancelButtons } from '../ConfirmCancelButtons';
import { IconButton } from '../IconButton';
import { LegacyTextBox, type TextBoxHandle } from '../LegacyTextBox';
import { btnBase } from '../styles';
import type { FrameProps } from './frame';

type Properties = FrameProps & { onSubmit: (box: TextBoxHandle) => void };

/**
 * Only null and undefined become empty; a 0 is shown as "0".
 */
const textOf = (value: unknown) => (value === undefined || value === null ? '' : String(value));

/** Asks for a text, or for the address of a server, which can also be scanned. */
export const TextFrame = ({ metadata, theme, onClose, onSubmit }: Properties) => {
  const { type, label, placeholder, error, validators, keyboard = 'default', onQrPress } = metadata;
  const { t } = useTranslation();
  const box = useRef<TextBoxHandle>(null);
  const text = textOf(metadata.value);

  // Focuses on mount and when the type changes, not for each new request of the same type.
  useEffect(() => box.current?.focus(), [type]);
  // A new question must not begin with the answer to the one before, even where both suggest the same text.
  useLayoutEffect(() => {
    // A layout effect runs before the screen is painted, so the old answer is not seen in between.
    // It goes by the identity of `metadata`: passing a rebuilt copy of the same request also wipes
    // what was typed.
    if (box.current && box.current.value !== text) box.current.value = text;
  }, [metadata, text]);

  // Leaves without calling `onSubmit`, so anything typed so far is dropped.
  const scan = () => {
    onQrPress?.();
    onClose();
  };
  const isInput = type === 'input';
  // Passed on for plain input only. Spreading `false` adds nothing, so otherwise the box does not
  // get these properties at all.
  const { multiline, selection, clearText } = metadata;

  return (
    <>
      {metadata.renderAbove && <View style={styles.above}>{metadata.renderAbove()}</View>}
      <View style={styles.frame}>
        <ConfirmCancelButtons theme={theme} handleRequestClose={onClose} handleAction={() => box.current && onSubmit(box.current)} />
        <View style={styles.row}>
          <LegacyTextBox
            ref={box as Ref<TextBoxHandle>}
            ignoreKeyboardLayout
            defaultValue={text}
            keyboardType={keyboard}
            autoCapitalize={keyboard === 'default' ? 'sentences' : 'none'}
            style={styles.box}
            label={label}
            placeholder={placeholder}
            error={error}
            validators={validators}
            {...(isInput && { multiline, selection, clearable: clearText })}
          />
          {!isInput && (
            <IconButton
              svgFunction={qrCodeIcon(theme.controlIconColor)}
              svgWidth={28}
              svgHeight={28}
              btnStyle={[styles.scan, { borderColor: theme.borderColor.LIGHT }]}
              onPress={scan}
              accessibilityLabel={t('mobile:scanQR')}
            />
          )}
        </View>
      </View>
    </>
  );
};

const styles = StyleSheet.create({
  above: { flex: 1, justifyContent: 'center', overflow: 'hidden' },
  frame: { flexShrink: 1 },
  row: { flexDirection: 'row', flexShrink: 1 },
  box: { flex: 1 },
  scan: { ...btnBase, flex: 0, padding: 15, marginStart: 10 },
});
