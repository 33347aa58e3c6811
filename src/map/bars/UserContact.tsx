/*
 * Draws a row of round-the-clock equal buttons for message, call, SMS and email to one person.
 * Each entry of a fixed table names the field that holds the address and the function that uses
 * it. The fields come from the given JID and from the stored user, and a button without an address
 * stays visible but cannot be pressed.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { QM_GREEN, QM_LIGHTGRAY, QM_WHITE } from '../../core/colors';
import { TabIcons } from '../../icons/tabs';
import { useSelect } from '../../store/hooks';
import { call, sendMail, sendSms, writeTo } from '../../ui/contact';
import { FontIcon } from '../../ui/FontIcon';
import { font, textBaseSize } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';

const SIZE = 40;
/**
 * The constant types let reach be indexed by field without a cast. Calls and SMS share the mobile
 * number. The entry without a glyph is drawn with an SVG instead of the icon font.
 */
const WAYS = [
  { label: 'common:labels:message', field: 'jid', press: writeTo },
  { label: 'common:labels:call', glyph: 'call', field: 'mobile', press: call },
  { label: 'common:labels:sms', glyph: 'chatbox', field: 'mobile', press: sendSms },
  { label: 'common:labels:email', glyph: 'at', field: 'email', press: sendMail },
] as const;

/** The ways to reach somebody. */
export const UserContact = ({ jid }: { jid: string }) => {
  const { t } = useTranslation();
  const user = useSelect(({ users }) => users[jid]);
  // A user the store does not know leaves mobile and email undefined, so only the message button
  // works.
  const reach = { jid, mobile: user?.mobile, email: user?.email };
  return (
    <ScrollView horizontal contentContainerStyle={styles.row}>
      {WAYS.map(({ label, field, press, ...icon }) => {
        // Undefined and empty count alike as missing: the button is disabled, its icon turns gray
        // and its caption is struck through.
        const address = reach[field];
        const color = address ? QM_GREEN : QM_LIGHTGRAY;
        return (
          <Touch key={label} disabled={!address} onPress={() => address && void press(address)} style={styles.button}>
            {'glyph' in icon ? (
              <FontIcon library="Ionicons" name={icon.glyph} size={SIZE} color={color} />
            ) : (
              <SvgUri width={SIZE} height={SIZE} svgXmlData={TabIcons.textIcon(color)} />
            )}
            <Text style={[styles.caption, !address && styles.missing]}>{t(label)}</Text>
          </Touch>
        );
      })}
    </ScrollView>
  );
};

/**
 * The row grows to the full width and spreads its buttons evenly; when they do not fit, it scrolls
 * sideways.
 */
const styles = StyleSheet.create({
  row: { flexGrow: 1, justifyContent: 'space-evenly' },
  button: { minWidth: 72, height: 90, alignItems: 'center', justifyContent: 'center', gap: 6 },
  caption: { color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
  missing: { color: QM_LIGHTGRAY, textDecorationLine: 'line-through' },
});
