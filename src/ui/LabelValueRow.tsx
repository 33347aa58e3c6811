/*
 * Lays out a row with a label and a value, and leaves the drawing of the value to a component that
 * the caller can replace. `StatusComponent` and `ColorComponent` are two such replacements; the
 * default one draws plain text. Whether the row reacts to a press, and how much width the label
 * gets, follows from which props are there.
 */
import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { QM_LIGHTGRAY } from '../core/colors';
import { themes } from '../core/themes';
import type { SetRecord } from '../data/sets/types';
import { inOneLine } from '../platform/longText';
import { MiddleText } from '../platform/middleText';
import { useSelect } from '../store/hooks';
import { HorizontalRule } from './HorizontalRule';
import { Touch } from './Touch';
import { centeredRow, font, textBaseSize } from './styles';

type Value = { value: any };
type Press = (event: GestureResponderEvent) => void;
type Properties = Partial<Value> & { label?: string; ValueComponent?: ComponentType<Value>; onPress?: Press; onLongPress?: Press };

/**
 * Draws strings only. For a number or an object the caller has to pass a `ValueComponent`, or the
 * value's half stays empty.
 */
const DefaultValueComponent = ({ value }: Value) => {
  const color = useSelect(({ theme }) => theme.textColor.PRIMARY);
  return typeof value === 'string' ? <MiddleText style={[styles.text, { color }]}>{value}</MiddleText> : null;
};

/** Somebody's status in its own colour. */
export const StatusComponent = ({ value: status }: { value: SetRecord['status'] }) => {
  const { t } = useTranslation();
  const primary = useSelect(({ theme }) => theme.textColor.PRIMARY);
  // A status without text is grey even if it has a colour. One with text but an empty colour falls
  // back to the theme, which is why this is `||` and not `??`.
  const color = status?.value ? status.color || primary : QM_LIGHTGRAY;
  return <Text style={[styles.text, { color }]}>{inOneLine(status?.value || t('common:labels:notSet'))}</Text>;
};

/** Somebody's colour, six digits without "#". */
export const ColorComponent = ({ value }: { value?: string }) => (
  <View style={[styles.swatch, value ? { backgroundColor: `#${value}` } : undefined]} />
);

/** A row with a label at the start and a value at the end, each in its half; a label alone has the whole row. It can be pressed where there is something to call. */
export const LabelValueRow = ({ label, value, ValueComponent = DefaultValueComponent, onPress, onLongPress }: Properties) => {
  const Row = onPress || onLongPress ? Touch : View;
  // A custom component may draw something even for undefined, as `StatusComponent` does with its
  // "not set" text, so only the default one frees the label from its half.
  const isAlone = value === undefined && ValueComponent === DefaultValueComponent;
  return (
    <Row style={styles.row} {...(Row === Touch && { onPress, onLongPress })}>
      <View style={!isAlone && styles.half}>
        <MiddleText style={[styles.text, { color: themes.dark.textColor.HEADING }]}>{label}</MiddleText>
      </View>
      <View style={[styles.half, styles.end]}>
        <ValueComponent value={value} />
      </View>
      <HorizontalRule />
    </Row>
  );
};

/**
 * `half` is a limit, not a width: short texts take what they need, and `space-between` pushes them
 * to the two ends.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, justifyContent: 'space-between', minHeight: 50, paddingHorizontal: 15, paddingVertical: 10 },
  half: { maxWidth: '50%' },
  end: { flexDirection: 'row', justifyContent: 'flex-end', paddingStart: 10 },
  text: { ...font.REGULAR, fontSize: textBaseSize },
  swatch: { width: 44, height: 22, borderWidth: 1, borderColor: themes.dark.borderColor.LIGHT, borderRadius: 6 },
});
