import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN, QM_LIGHT_GREEN } from '../../core/colors';
import { themes } from '../../core/themes';
import { CommonIcons } from '../../icons/common';
import { inOneLine } from '../../platform/longText';
import { IconButton } from '../../ui/IconButton';
import { ModalWindow } from '../../ui/ModalWindow';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';

type Properties = {
  visible: boolean;
  title: string;
  /** Drawn before the title. */
  icon?: string;
  iconSize?: number;
  /** What the window was for is taken over: a tick ends it in place of a cross. Its colour tells whether there is anything new. */
  confirmColor?: string;
  onClose: () => void;
  /** The back key does the same as the button, unless it is told otherwise. */
  onBack?: () => void;
  children?: ReactNode;
};

/** A window over the whole map. */
export const WindowFrame = ({ visible, title, icon, iconSize = 32, confirmColor, onClose, onBack = onClose, children }: Properties) => {
  const { t } = useTranslation();
  return (
    <ModalWindow visible={visible} onRequestClose={onBack} backdrop={themes.dark.modalColor} accessibilityLabel={title}>
      <View style={styles.header}>
        {icon && <SvgUri width={iconSize} height={iconSize} svgXmlData={icon} />}
        <Text role="heading" numberOfLines={2} style={styles.title}>
          {inOneLine(title)}
        </Text>
        <IconButton
          svgFunction={confirmColor ? CommonIcons.confirmIcon(confirmColor) : CommonIcons.cancelIcon(QM_GREEN)}
          svgWidth={24}
          svgHeight={24}
          btnStyle={styles.button}
          onPress={onClose}
          accessibilityLabel={t(confirmColor ? 'common:actions:confirm' : 'common:actions:close')}
        />
      </View>
      {children}
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  header: {
    ...centeredRow,
    gap: 12,
    minHeight: 58,
    paddingStart: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: '#888',
  },
  title: { flex: 1, color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 20 },
  button: { width: 64, minHeight: 58 },
});
