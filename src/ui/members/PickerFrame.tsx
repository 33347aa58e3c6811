/*
 * Supplies the shell of a window in which something is picked: a frame over the whole screen, and
 * a header to put at its top. The two are separate, so that what is inside the frame can bring its
 * own header and exchange it while the window stays open. Neither keeps state: visibility, the
 * search switch and the effect of each button come from the owner. The frame's title is not drawn
 * but names the window for screen readers, so a visible title has to be given to the header as
 * well.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { MODAL_BACKGROUND, QM_GREEN } from '../../core/colors';
import { themes } from '../../core/themes';
import { inOneLine } from '../../platform/longText';
import { CloseButton } from '../CloseButton';
import { IconButton } from '../IconButton';
import { ModalWindow } from '../ModalWindow';
import { centeredRow, font, textBaseSize } from '../styles';
import { SvgUri } from '../SvgUri';

const { dark } = themes;
const GLYPH = '#f7f7f7';

/**
 * Only the title is required. An icon, detail or button that is not given takes no room.
 */
type HeaderProps = {
  title: string;
  /** What the title is about, in a line below it. */
  detail?: string;
  /**
   * The SVG source itself, not a name or an address.
   */
  icon?: string;
  /**
   * Shows the search button as pressed, with a dark glyph on green. It has no effect without
   * onSearch.
   */
  searching?: boolean;
  /**
   * Called on each press; turning searching on or off is up to the owner.
   */
  onSearch?: () => void;
  onClose?: () => void;
  /**
   * Further buttons, placed after the close button at the very end.
   */
  children?: ReactNode;
};

/** The title of a window in which one picks, with its buttons: a switch for the search, and a close button. */
export const PickerHeader = ({ title, detail, icon, searching, onSearch, onClose, children }: HeaderProps) => {
  const { t } = useTranslation();
  // The titles take the width that icon and buttons leave. Line breaks within a title or detail
  // are taken out first, so that the limits of two lines and one line are spent on text.
  return (
    <View style={styles.header}>
      {icon && <SvgUri width={30} height={30} svgXmlData={icon} style={styles.icon} />}
      <View style={styles.titles}>
        <Text role="heading" numberOfLines={2} style={styles.title}>
          {inOneLine(title)}
        </Text>
        {detail && (
          <Text numberOfLines={1} style={styles.detail}>
            {inOneLine(detail)}
          </Text>
        )}
      </View>
      {onSearch && (
        <IconButton
          iconName="search"
          iconSize={18}
          iconColor={searching ? dark.modalColor : GLYPH}
          btnStyle={[styles.button, searching && styles.on]}
          onPress={onSearch}
          accessibilityLabel={t('common:labels:search')}
          aria-pressed={searching}
        />
      )}
      {onClose && <CloseButton color={GLYPH} style={styles.button} onPress={onClose} />}
      {children}
    </View>
  );
};

/**
 * Without onRequestClose the window has no handler for a request to close, such as the back key.
 */
type Properties = { visible: boolean; title: string; onRequestClose?: () => void; children: ReactNode };

/** A framed window over the whole screen. What is in it begins anew each time it is shown. */
export const PickerFrame = ({ visible, title, onRequestClose, children }: Properties) => (
  <ModalWindow visible={visible} onRequestClose={onRequestClose} backdrop={MODAL_BACKGROUND} accessibilityLabel={title}>
    <View style={styles.frame}>{children}</View>
  </ModalWindow>
);

/**
 * One colour for the frame, the line under the header and the lines between buttons, so that they
 * look like one grid.
 */
const edge = 'rgba(255, 255, 255, 0.33)';
/**
 * A minimum height only: the header stretches its items, so a button grows along with a title of
 * two lines. The border is at the start side, which keeps it between title and button in either
 * reading direction. With satisfies, the style is checked but keeps its exact type.
 */
const square = { width: 50, minHeight: 50, borderStartWidth: 1, borderColor: edge } satisfies ViewStyle;

const styles = StyleSheet.create({
  frame: { flex: 1, margin: 10, borderWidth: 1, borderColor: edge, backgroundColor: dark.modalColor },
  header: { ...centeredRow, alignItems: 'stretch', borderBottomWidth: 1, borderColor: edge },
  icon: { alignSelf: 'center', marginStart: 12 },
  titles: { flex: 1, minWidth: 0, alignSelf: 'center', paddingHorizontal: 12, paddingVertical: 8 },
  title: { color: dark.textColor.HEADING, ...font.BOLD, fontSize: 20 },
  detail: { color: dark.textColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
  button: square,
  on: { backgroundColor: QM_GREEN },
});
