/*
 * Lays out what is known of a person as labelled rows, with a bar of contact buttons beneath.
 * `User` names the props it treats specially and gathers the others in `person`, from which it
 * fills rows and which it hands on whole to `ContactBar`. The bar looks up one handler for each
 * button, so a caller switches a way of contact off by leaving its handler out. The bar reports
 * its measured height to `useBelowTalk`, while the scrolled list takes its own padding from
 * `useRoomBelow` and `useTalkSide`.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_GREEN, QM_LIGHTGRAY, QM_WHITE } from '../core/colors';
import type { SetRecord } from '../data/sets/types';
import { TabIcons } from '../icons/tabs';
import { IconButton } from '../ui/IconButton';
import { InputListItem } from '../ui/InputListItem';
import { ColorComponent, LabelValueRow, StatusComponent } from '../ui/LabelValueRow';
import { ScreenHeader } from '../ui/ScreenHeader';
import { font } from '../ui/styles';
import { useBelowTalk, useRoomBelow, useTalkSide } from '../ui/talkButton';

/**
 * Shared by the font glyphs and the SVG icon, so that the buttons line up.
 */
const ICON = 40;

/**
 * A handler that is left out turns its button grey and disables it.
 */
type Actions = { onMessage?: () => void; onCall?: () => void; onSMS?: () => void; onEmail?: () => void };
type Properties = Actions &
  Partial<Pick<SetRecord, 'alias' | 'status' | 'color' | 'notes' | 'firstName' | 'lastName' | 'email' | 'mobile'>> & {
    /** Stands in the header in place of the alias. */
    title?: string;
    /**
     * Shown as it is given, so the caller has to translate it first. This row cannot be copied.
     */
    presence?: string;
    department?: string;
    /** Gets the text of a row that is pressed long. */
    onCopy?: (text: string) => void;
    onBack?: () => void;
  };

/**
 * The order here is the order on the screen. `action` is both the key into `Actions` and the React
 * key, so it must be unique. `as const` keeps the literal types, without which `actions[action]`
 * would not type-check. The entry without `glyph` gets the SVG icon.
 */
const WAYS = [
  { label: 'common:labels:message', action: 'onMessage' },
  { label: 'common:labels:call', action: 'onCall', glyph: 'call' },
  { label: 'common:labels:sms', action: 'onSMS', glyph: 'chatbox' },
  { label: 'common:labels:email', action: 'onEmail', glyph: 'at' },
] as const;

/** The ways to reach somebody; those that lead nowhere are grey. */
const ContactBar = (actions: Actions) => {
  const { t } = useTranslation();
  // Undefined until the first layout has been measured, so `useBelowTalk` has to cope with that on
  // the first render.
  const [height, setHeight] = useState<number>();
  useBelowTalk(height);
  const paddingEnd = useTalkSide();
  return (
    <View role="toolbar" style={[styles.bar, { paddingEnd }]} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      <ScrollView horizontal contentContainerStyle={styles.buttons}>
        {WAYS.map(({ label, action, ...way }) => {
          const press = actions[action];
          const color = press ? QM_GREEN : QM_LIGHTGRAY;
          // `glyph` exists on some entries only, and the `in` test narrows the type so that
          // `way.glyph` may be read. The two shapes are different sets of `IconButton` props,
          // spread below.
          const icon =
            'glyph' in way
              ? { iconLibrary: 'Ionicons' as const, iconName: way.glyph, iconColor: color, iconSize: ICON }
              : { svgFunction: TabIcons.textIcon(color), svgWidth: ICON, svgHeight: ICON };
          return (
            <IconButton key={action} {...icon} btnStyle={styles.button} disabled={!press} onPress={press} accessibilityLabel={t(label)}>
              <Text style={[styles.label, { color: press ? QM_WHITE : QM_LIGHTGRAY }]}>{t(label)}</Text>
            </IconButton>
          );
        })}
      </ScrollView>
    </View>
  );
};

/** What somebody tells about himself, to read, to copy and to answer. */
export const User = ({ title, alias, onBack, onCopy, status, color, notes, ...person }: Properties) => {
  const { t } = useTranslation();
  const unknown = t('common:labels:unknown');
  // Gives a handler only where there is a callback as well as a text. For an empty text the result
  // is that empty string and not undefined, which is why the callers add `|| undefined`.
  const copying = (text?: string) => onCopy && text && (() => onCopy(text));
  // The handler is made from `text` and not from the value shown, so a row that reads "unknown"
  // has nothing to copy.
  const row = (label: string, text?: string, isCopied = true) => (
    <LabelValueRow label={t(`common:labels:${label}`)} value={text || unknown} onLongPress={(isCopied && copying(text)) || undefined} />
  );
  const paddingBottom = useRoomBelow();
  const paddingEnd = useTalkSide();
  return (
    <View style={styles.fill}>
      <ScreenHeader label={title || alias || unknown} onPressBack={onBack} />
      <ScrollView style={styles.fill} contentContainerStyle={{ paddingBottom, paddingEnd }}>
        <ScreenHeader label={t('settings:menu:activeProfile')} />
        {row('alias', alias)}
        {row('presence', person.presence, false)}
        {row('department', person.department)}
        <LabelValueRow label={t('common:labels:status')} value={status} ValueComponent={StatusComponent} />
        <LabelValueRow label={t('common:labels:color')} value={color} ValueComponent={ColorComponent} />
        <InputListItem
          label={t('common:labels:notes')}
          value={notes || unknown}
          updateStateOnChange
          onLongPress={copying(notes) || undefined}
        />
        <ScreenHeader label={t('settings:menu:contactProfile')} />
        {row('firstName', person.firstName)}
        {row('lastName', person.lastName)}
        {row('email', person.email)}
        {row('mobile', person.mobile)}
      </ScrollView>
      <ContactBar {...person} />
    </View>
  );
};

/**
 * `flexGrow` on the content spreads the buttons over the full width while they fit; when they need
 * more, the bar scrolls sideways.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  bar: { borderTopWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  buttons: { flexGrow: 1, justifyContent: 'space-evenly' },
  button: { minWidth: 64, gap: 2, paddingVertical: 8, paddingHorizontal: 3 },
  // So small that four words stand beside each other on a narrow phone, in Ukrainian too.
  label: { ...font.REGULAR, fontSize: 14 },
});
