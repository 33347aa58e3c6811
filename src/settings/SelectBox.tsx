/*
 * Shows a label with its current text and opens the shared select window when pressed. The window
 * is described by a store action, while the choice comes back through an event listener whose id
 * is sent along. That id is kept in a ref, so that unmounting can remove the listener registered
 * last. The field does not change its own text; the parent does so by passing new properties.
 */
import { useEffect, useRef } from 'react';
import { Keyboard, StyleSheet, Text, View } from 'react-native';
import type { ModalOption } from '../data/view/modalMetadata';
import { showModal } from '../data/view/slices';
import { CommonIcons } from '../icons/common';
import { Events } from '../platform/events';
import { dispatch } from '../store/access';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { centeredRow, colors, font, fontColor, textBaseSize } from '../ui/styles';

type Properties = { label: string; text: string; value: unknown; options: ModalOption[]; onSelect: (option: ModalOption) => void };

/** A field whose value is chosen from a list. */
export const SelectBox = ({ label, text, value, options, onSelect }: Properties) => {
  const listener = useRef('');
  useEffect(() => () => Events.removeListener(listener.current), []);

  const open = () => {
    Keyboard.dismiss();
    // The listener has to exist before the dispatch, because its id is part of the modal's data.
    // It calls the `onSelect` of the render in which the field was pressed.
    listener.current = Events.addListener('setValue', onSelect);
    dispatch(showModal({ type: 'select', label, options, value, listeners: [listener.current] }));
  };
  return (
    <Touch aria-label={`${label}, ${text}`} onPress={open} style={styles.frame}>
      <View style={styles.texts}>
        <Text style={styles.label}>{label}</Text>
        <Text style={styles.text}>{text}</Text>
      </View>
      <SvgUri width={20} height={20} svgXmlData={CommonIcons.chevronDown()} />
    </Touch>
  );
};

const styles = StyleSheet.create({
  frame: {
    ...centeredRow,
    minHeight: 56,
    padding: 10,
    borderWidth: 1,
    borderColor: colors.border.LIGHT,
    backgroundColor: colors.background,
  },
  texts: { flex: 1, gap: 4 },
  label: { color: colors.heading, ...font.BOLD, fontSize: 14 },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
});
