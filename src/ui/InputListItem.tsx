import { useEffect, useRef, useState, type ComponentType } from 'react';
import { StyleSheet, Text, type GestureResponderEvent } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import type { ModalMetadata, ModalOption } from '../data/view/modalMetadata';
import { showModal } from '../data/view/slices';
import { Events } from '../platform/events';
import { readable } from '../platform/longText';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { HorizontalRule } from './HorizontalRule';
import { Touch } from './Touch';
import { font, textBaseSize } from './styles';

type Properties = {
  label?: string;
  value?: any;
  description?: string;
  /** Draws the value in place of its text. */
  ValueComponent?: ComponentType<{ value: any }>;
  noValue?: boolean;
  /** The kind of modal that edits the value; with "button" or nothing a press only calls `onPress`. */
  inputType?: ModalMetadata['type'] | 'button';
  options?: ModalOption[];
  onPress?: (event: GestureResponderEvent) => void;
  onLongPress?: (event: GestureResponderEvent) => void;
  disabled?: boolean;
  /** The row shows what its owner passes, rather than what was chosen last. */
  updateStateOnChange?: boolean;
};

/** A row of the settings: a label, its value, and the way to change it. */
export const InputListItem = ({ label, description, ValueComponent, noValue, inputType = 'button', ...row }: Properties) => {
  const theme = useSelect((state) => state.theme);
  const [chosen, setChosen] = useState(row.value);
  const value = row.updateStateOnChange ? row.value : chosen;

  const listener = useRef('');
  useEffect(() => () => Events.removeListener(listener.current), []);

  const edit = (type: ModalMetadata['type']) => {
    listener.current = Events.addListener('setValue', (answer: any) => setChosen(type === 'input' ? answer : answer.value));
    dispatch(showModal({ type, listeners: [listener.current], label, options: row.options, value }));
  };
  const press = (event: GestureResponderEvent) => {
    if (inputType !== 'button') edit(inputType);
    row.onPress?.(event);
  };

  const shown = noValue ? '' : value;
  const hasValue = value !== undefined && value !== null;
  return (
    <Touch disabled={row.disabled || !(row.onPress || row.onLongPress)} onPress={press} onLongPress={row.onLongPress} style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      {ValueComponent ? (
        <ValueComponent value={shown} />
      ) : (
        hasValue && <Text style={[styles.text, { color: theme.textColor.PRIMARY }]}>{readable(String(shown))}</Text>
      )}
      {description ? <Text style={[styles.text, { color: theme.textColor.SECONDARY }]}>{description}</Text> : null}
      <HorizontalRule />
    </Touch>
  );
};

// A name in Arabic letters stands where the others stand, too.
const text = { alignSelf: 'flex-start', ...font.REGULAR, fontSize: textBaseSize } as const;

const styles = StyleSheet.create({
  row: { justifyContent: 'center', gap: 4, minHeight: 50, paddingHorizontal: 15, paddingVertical: 10 },
  label: { ...text, color: QM_LIGHT_GREEN },
  text,
});
