/*
 * Draws a cancel and a confirm button side by side, or a single acknowledging one when `confirm`
 * is set. Presses go straight to the caller's handlers. A parent can also switch the buttons off
 * and on through `ref`, which passes the call on to the handles of the two push buttons, so no
 * state is held here.
 */
import { useImperativeHandle, useRef, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import type { Theme } from '../core/themes';
import { cancelIcon, confirmIcon } from '../icons/firstPage';
import type { FontAwesomeName } from './FontIcon';
import { PushButton, type PushButtonHandle } from './PushButton';

export type ConfirmCancelHandle = { disable: () => void; enable: () => void };

type Properties = {
  ref?: Ref<ConfirmCancelHandle>;
  theme: Theme;
  /**
   * Not called when `confirm` is set: the single button then calls `handleRequestClose`.
   */
  handleAction?: () => void;
  handleRequestClose?: () => void;
  buttonStyle?: StyleProp<ViewStyle>;
  style?: StyleProp<ViewStyle>;
  /**
   * Reaches the confirm button alone, whereas the handle behind `ref` switches both.
   */
  confirmBtnDisabled?: boolean;
  /** One button alone, which only acknowledges. */
  confirm?: boolean;
  /**
   * Takes the place of `confirmIcon`; the two are not passed together.
   */
  handleActionIcon?: FontAwesomeName;
  handleActionIconSize?: number;
};

export const ConfirmCancelButtons = (properties: Properties) => {
  const { ref, theme, handleAction, handleRequestClose, buttonStyle, style, confirm, handleActionIcon } = properties;
  const { t } = useTranslation();
  const cancelButton = useRef<PushButtonHandle>(null);
  const confirmButton = useRef<PushButtonHandle>(null);

  // The handle can be made once, because it reads the button refs when it is called and not when
  // it is built. With `confirm` set there is no cancel button, and `?.` skips it.
  useImperativeHandle(ref, () => {
    const both = (operation: 'disable' | 'enable') => () => {
      cancelButton.current?.[operation]();
      confirmButton.current?.[operation]();
    };
    return { disable: both('disable'), enable: both('enable') };
  }, []);

  // A `buttonStyle` replaces the row layout as well as the styles of the buttons, so the caller
  // then arranges them through `style`.
  return (
    <View style={[!buttonStyle && styles.row, style]}>
      {!confirm && (
        <PushButton
          ref={cancelButton}
          theme={theme}
          svgFunction={cancelIcon}
          style={buttonStyle ?? styles.cancel}
          onPress={handleRequestClose}
          accessibilityLabel={t('common:actions:cancel')}
        />
      )}
      <PushButton
        ref={confirmButton}
        theme={theme}
        icon={handleActionIcon}
        svgFunction={handleActionIcon ? undefined : confirmIcon}
        iconColor={QM_LIGHT_GREEN}
        iconSize={properties.handleActionIconSize ?? 22}
        style={buttonStyle ?? (confirm ? styles.alone : styles.confirm)}
        disabled={properties.confirmBtnDisabled}
        onPress={confirm ? handleRequestClose : handleAction}
        accessibilityLabel={confirm ? t('common:actions:ok') : t('common:actions:confirm')}
      />
    </View>
  );
};

/**
 * Equal flex gives both buttons the same width, and their inner margins of 5 leave 10 between
 * them.
 */
const share = { flex: 1, minHeight: 52 } satisfies ViewStyle;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', marginBottom: 10 },
  cancel: { ...share, marginEnd: 5 },
  confirm: { ...share, marginStart: 5 },
  alone: { ...share, marginHorizontal: 10 },
});
