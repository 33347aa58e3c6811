/*
 * Provides the properties that the frames share and a bordered box whose header holds a title and
 * a close button. The box has no state: `saves` changes only the icon and the spoken label, while
 * a press calls `onClose` either way, so the caller has to do any saving.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import type { Theme } from '../../core/themes';
import type { ModalMetadata } from '../../data/view/modalMetadata';
import { CommonIcons } from '../../icons/common';
import { inOneLine } from '../../platform/longText';
import { IconButton } from '../IconButton';
import { btnBase, centeredRow, font, titleLines } from '../styles';

/** What every kind of the app-wide modal gets. */
export type FrameProps = { metadata: ModalMetadata; theme: Theme; onClose: () => void };

type BoxProps = {
  /**
   * Without a label the header is still drawn, with an empty heading beside the button.
   */
  label?: string;
  theme: Theme;
  /** The close button shows that it saves. */
  saves?: boolean;
  onClose: () => void;
  /**
   * Applied last, so it can override the border, the background and the shrinking of the box.
   */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** A bordered box with a title and a close button. */
export const Box = ({ label, theme, saves, onClose, style, children }: BoxProps) => {
  const { t } = useTranslation();
  const border = { borderColor: theme.borderColor.LIGHT };
  return (
    <View style={[styles.box, border, { backgroundColor: theme.modalColor }, style]}>
      <View style={[styles.header, border]}>
        <Text role="heading" numberOfLines={titleLines(label)} style={[styles.title, { color: theme.textColor.HEADING }]}>
          {label && inOneLine(label)}
        </Text>
        <IconButton
          svgFunction={saves ? CommonIcons.confirmIcon(QM_LIGHT_GREEN) : CommonIcons.cancelIcon(theme.iconColor)}
          svgWidth={20}
          svgHeight={20}
          btnStyle={[styles.close, border]}
          onPress={onClose}
          accessibilityLabel={saves ? t('common:actions:save') : t('common:actions:close')}
        />
      </View>
      {children}
    </View>
  );
};

/**
 * The header stretches its children so that the line at the start of the close button runs over
 * its full height; the title therefore centres itself. `flexShrink` lets the box become lower than
 * its content, so that a list inside can scroll.
 */
const styles = StyleSheet.create({
  box: { flexShrink: 1, borderWidth: 1 },
  header: { ...centeredRow, alignItems: 'stretch', borderBottomWidth: 1 },
  // No padding: a cut title would go on in it.
  title: { flex: 1, minWidth: 0, alignSelf: 'center', marginHorizontal: 15, marginVertical: 12, ...font.BOLD, fontSize: 20 },
  close: { ...btnBase, flex: 0, borderWidth: 0, borderStartWidth: 1 },
});
