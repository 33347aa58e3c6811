/*
 * Shows prepared texts in a modal window, from which one can be put into the composer or sent at
 * once. A row reports the choice through onAction with its mode, and the picker passes that
 * callback on untouched. Choosing does not call onRequestClose, so whoever handles onAction also
 * decides whether the window stays open.
 */
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { QM_BLACK, QM_GREEN, QM_LIGHT_GREEN } from '../core/colors';
import type { QuickText } from '../data/sets/types';
import { CommonIcons } from '../icons/common';
import { IconButton } from '../ui/IconButton';
import { ModalWindow } from '../ui/ModalWindow';
import { ScreenHeader } from '../ui/ScreenHeader';
import { centeredRow, font } from '../ui/styles';
import { Touch } from '../ui/Touch';
import { mirrored } from '../ui/turned';

/** Into the composer in place of what is there, or out at once. */
export type QuickTextAction = (text: string, mode: 'replace' | 'send') => void;

/**
 * A tap on the words replaces, the paper plane sends. The label of the plane includes the
 * abbreviation, because otherwise the send buttons of all rows would sound alike to a screen
 * reader.
 */
const QuickTextRow = ({ item: { abbr, text }, position, onAction }: { item: QuickText; position: number; onAction: QuickTextAction }) => {
  const { t } = useTranslation();
  // The line is drawn above a row, and position counts after the holes are gone. For a list of
  // undefined, A and B, A has position 0 and no line, B has position 1 and gets one.
  return (
    <View style={[styles.row, position > 0 && styles.line]}>
      <Touch onPress={() => onAction(text, 'replace')} style={styles.texts}>
        <Text style={styles.abbreviation}>{abbr}</Text>
        <Text style={styles.text}>{text}</Text>
      </Touch>
      <IconButton
        svgFunction={CommonIcons.paperAirplane(QM_GREEN)}
        svgWidth={26}
        svgHeight={26}
        btnStyle={[styles.send, mirrored()]}
        onPress={() => onAction(text, 'send')}
        accessibilityLabel={`${t('common:actions:send')}, ${abbr}`}
      />
    </View>
  );
};

/**
 * Without items the list is simply empty. Position is part of each key, so two texts may share an
 * abbreviation.
 */
type Properties = { visible: boolean; items?: readonly (QuickText | undefined)[]; onAction: QuickTextAction; onRequestClose: () => void };

/** The short messages that the department has prepared. */
export const QuickTextPicker = ({ visible, items = [], onAction, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  return (
    <ModalWindow
      visible={visible}
      onRequestClose={onRequestClose}
      backdrop="rgba(0,0,0,0.75)"
      accessibilityLabel={t('common:labels:quickText')}
    >
      <ScreenHeader label={t('common:labels:quickText')} onClose={onRequestClose} style={styles.ground} />
      <FlatList
        // The list has holes where the server gives no text a number.
        data={items.flatMap((item) => item ?? [])}
        keyExtractor={({ abbr }, position) => `${abbr} ${position}`}
        renderItem={({ item, index }) => <QuickTextRow item={item} position={index} onAction={onAction} />}
      />
    </ModalWindow>
  );
};

/**
 * The send button is as high as the smallest row, 60, and wider than its icon of 26, which leaves
 * a large area to tap.
 */
const styles = StyleSheet.create({
  // What lies below shines through the window.
  ground: { backgroundColor: QM_BLACK },
  row: { ...centeredRow, backgroundColor: QM_BLACK },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderColor: '#888' },
  texts: { flex: 1, justifyContent: 'center', gap: 4, minHeight: 60, paddingHorizontal: 15, paddingVertical: 10 },
  abbreviation: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 16 },
  text: { color: '#fff', ...font.REGULAR, fontSize: 18 },
  send: { width: 64, minHeight: 60 },
});
