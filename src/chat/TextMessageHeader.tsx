/*
 * Draws the line above a message: icons for its kind, sender and recipient with an arrow between
 * them, a tag if it is hidden, and the time. Names are shortened to fit and can be tapped where
 * that leads somewhere. The header follows the window's size, the font scale and the current day
 * by hooks, so it is drawn again when these change even though memo sees the same properties.
 */
import type { TFunction } from 'i18next';
import { memo } from 'react';
import { StyleSheet, Text, useWindowDimensions, View, type StyleProp, type ViewStyle } from 'react-native';
import { PENDING, QM_ERROR } from '../core/colors';
import { isDeptJid, isIncidentJid, isUserJid } from '../core/jid';
import { themes } from '../core/themes';
import { CommonIcons } from '../icons/common';
import { MiddleText } from '../platform/middleText';
import { centeredRow, font, GIVES_WAY } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { mirrored } from '../ui/turned';
import { useToday } from '../ui/useToday';
import { formattedDate } from './formattedDate';
import type { Row } from './rows';

const { dark } = themes;
const ICON = 24;

/**
 * An emergency gets one icon, a broadcast two, of which the first tells an incident from other
 * recipients, and any other message none.
 */
const kindIcons = ({ message, toJid }: Row) => {
  if (message.type === 'emergency') return [CommonIcons.alert()];
  if (message.type !== 'broadcast') return [];
  const place = isIncidentJid(toJid) ? CommonIcons.incidentIcon() : CommonIcons.deptManagerAltIcon(dark.textColor.HEADING);
  return [place, CommonIcons.announceIcon(dark.textColor.HEADING)];
};

type NameProperties = {
  jid: string;
  name: string;
  /**
   * When false the name is a plain View with the same area, so the layout does not depend on it.
   */
  canPress: boolean;
  pending?: boolean;
  style: StyleProp<ViewStyle>;
  onPress: (jid: string, name: string) => void;
};

const Name = ({ jid, name, canPress, pending, style, onPress }: NameProperties) => {
  const text = <MiddleText style={[styles.name, pending && styles.pending]}>{name}</MiddleText>;
  if (!canPress) return <View style={[styles.nameArea, style]}>{text}</View>;
  return (
    <Touch onPress={() => onPress(jid, name)} style={[styles.nameArea, style]}>
      {text}
    </Touch>
  );
};

type Properties = {
  row: Row;
  filter: readonly string[];
  showHidden: boolean;
  onNamePress: (jid: string, name: string) => void;
  t: TFunction;
};

/** Who wrote to whom, and when. */
export const TextMessageHeader = memo(({ row, filter, showHidden, onNamePress, t }: Properties) => {
  const { from, fromJid, to, toJid } = row;
  const { pending, hidden, type, delay } = row.message;
  const { width, fontScale } = useWindowDimensions();
  // Passed to formattedDate, so that an open chat stays right overnight: a message of 5 March
  // reads 21:07 on that day and 05-Mar 21:07 from the next.
  const today = useToday();
  // A department is never tappable, even if the filter contains it; users always are, and other
  // jids when the filter has them. In a broadcast the department's own name gives way to a general
  // label. Half the window is the most a name may take, so 200 of 400.
  const name = (jid: string, text: string, style?: ViewStyle) => (
    <Name
      jid={jid}
      name={type === 'broadcast' && isDeptJid(jid) ? t('chat:departmentBroadcast') : text}
      canPress={!isDeptJid(jid) && (isUserJid(jid) || filter.includes(jid))}
      pending={pending}
      style={[{ maxWidth: width / 2 }, style]}
      onPress={onNamePress}
    />
  );

  // Wrapping begins above a font scale of 1.3, not at it. The tag stays after a hidden message is
  // revealed and merely changes its word.
  return (
    <View style={[styles.line, fontScale > 1.3 && styles.large]}>
      <View style={styles.names}>
        {kindIcons(row).map((icon, index) => (
          <SvgUri key={index} width={ICON} height={ICON} svgXmlData={icon} />
        ))}
        {name(fromJid, from)}
        <SvgUri width={12} height={ICON} svgXmlData={CommonIcons.chevronRight(pending ? PENDING : dark.offWhite)} style={mirrored()} />
        {name(toJid, to, styles.recipient)}
      </View>
      {hidden && <Text style={styles.tag}>{t(showHidden ? 'chat:state:revealed' : 'chat:state:hidden')}</Text>}
      <Text style={[styles.time, pending && styles.pending]}>{formattedDate(delay, today)}</Text>
    </View>
  );
});
TextMessageHeader.displayName = 'TextMessageHeader';

/**
 * A name area of 44 with margins of -8 above and below takes up 28, exactly the line's least
 * height, so the larger target does not make the line taller. Changing one of the three numbers
 * means adjusting the others.
 */
const styles = StyleSheet.create({
  line: { ...centeredRow, justifyContent: 'space-between', alignSelf: 'stretch', gap: 8, minHeight: 28, marginBottom: 4 },
  // The time may stand below the names, which would be cut to a letter or two.
  large: { flexWrap: 'wrap' },
  names: { ...centeredRow, flexShrink: 1, gap: 6 },
  // Higher than the line, so that a thumb meets it.
  nameArea: { flexShrink: 1, justifyContent: 'center', minHeight: 44, marginVertical: -8 },
  // Who has written matters most: that name is cut only when nothing is left of the other.
  recipient: { flexShrink: GIVES_WAY, minWidth: 30 },
  name: { color: dark.textColor.PRIMARY, ...font.BOLD, fontSize: 15 },
  pending: { color: PENDING },
  time: { color: dark.offWhite, ...font.ITALIC, fontSize: 14 },
  tag: { color: QM_ERROR, ...font.BOLD, fontSize: 12, textTransform: 'uppercase' },
});
