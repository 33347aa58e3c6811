/*
 * Draws one person of a list: marks at the start, names in the middle, then status, notes and
 * department, and the controls at the end. How marks and controls look and what a press does is
 * decided by the list through RowProps; the row hands its item to those functions. A withheld
 * person appears dimmed, takes no press and gets no controls. The row is memoized and compares its
 * properties by identity, so the list should pass the same functions from one render to the next.
 */
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { getAlias } from '../../core/alias';
import { userTypeIcon } from '../../icons/choice';
import { isRightToLeft } from '../../platform/direction';
import { inOneLine, readable } from '../../platform/longText';
import { presenceIcon } from '../presenceIcon';
import { centeredRow, font, fontColor, textBaseSize } from '../styles';
import { SvgUri } from '../SvgUri';
import { Touch } from '../Touch';
import { affiliationName } from './affiliationName';
import type { RosterRow } from './rows';

/**
 * Both have to be known for a badge; if one is missing, nothing is drawn.
 */
type BadgeProps = { type?: string; affiliation?: string };

/** What somebody is in the set; a plain member has no badge. */
export const Affiliation = ({ type, affiliation }: BadgeProps) =>
  type && affiliation && affiliation !== 'member' ? (
    <View role="img" aria-label={affiliationName(affiliation)}>
      <SvgUri width={18} height={18} svgXmlData={userTypeIcon(type, affiliation)} />
    </View>
  ) : null;

/**
 * Shared with the list, which passes these on unchanged. Each function receives the whole row, so
 * one function serves for all people.
 */
export type RowProps = {
  /** Draws what the person is there, at the beginning of the row. */
  renderBadge?: (item: RosterRow) => ReactNode;
  /** Draws what stands at the end of the row. */
  renderControls?: (item: RosterRow) => ReactNode;
  onPress?: (item: RosterRow) => void;
  /**
   * Passed on only if it is given, so that a row without it has no handler for a long press.
   */
  onLongPress?: (item: RosterRow) => void;
};
type Properties = RowProps & {
  item: RosterRow;
  /** The row is one of several of which one is chosen. */
  chosen?: boolean;
};

/** A person in a list of members. */
export const RosterItem = memo(({ item, chosen, renderBadge, renderControls, onPress, onLongPress }: Properties) => {
  const { t } = useTranslation();
  // The names default to empty text, so that the translation is not given undefined.
  const { username, firstName = '', lastName = '', status, notes, deptName } = item;
  // The translation decides the order of the names. Trimming removes a gap at either end when one
  // name is missing, and if nothing remains the line is left out.
  const fullName = inOneLine(t('memberManager:userFullName', { firstName, lastName }).trim());
  // Made a real boolean: otherwise an empty text could be left as the result and end up directly
  // in a View, while React Native accepts text only inside Text. The conditions with null further
  // down avoid the same.
  const hasExtras = !!(status?.value || notes || deptName);
  // Puts the extras against the end of the row: right where one reads from left to right, left
  // otherwise.
  const atEnd = { textAlign: isRightToLeft() ? 'left' : 'right' } as const;
  // Only a row that can do something is a Touch. A withheld person gets a plain View even if
  // handlers are given, and so does anybody in a list without handlers.
  const Row = !item.isWithheld && (onPress || onLongPress) ? Touch : View;
  // Press handlers are added for a Touch only. The radio role depends on chosen being given at
  // all: false makes an unchecked radio button, undefined an ordinary row. The username has its
  // own line only where it differs from the alias, so the same text does not stand there twice.
  return (
    <Row
      style={[styles.row, item.isWithheld && styles.withheld]}
      {...(Row === Touch && { onPress: () => onPress?.(item), onLongPress: onLongPress && (() => onLongPress(item)) })}
      {...(chosen !== undefined && { role: 'radio', 'aria-checked': chosen })}
    >
      <View style={[styles.state, renderBadge && styles.badges]}>
        {renderBadge?.(item)}
        {item.presence && presenceIcon(item.presence)}
      </View>
      <View style={styles.names}>
        <Text numberOfLines={1} style={styles.alias}>
          {getAlias(item)}
        </Text>
        {username !== getAlias(item) && (
          <Text numberOfLines={1} style={styles.detail}>
            {username}
          </Text>
        )}
        {fullName ? (
          <Text numberOfLines={1} style={styles.detail}>
            {fullName}
          </Text>
        ) : null}
      </View>
      {hasExtras && (
        <View style={styles.extras}>
          {status?.value ? (
            <Text numberOfLines={2} style={[styles.extra, atEnd, status.color ? { color: status.color } : undefined]}>
              {inOneLine(status.value)}
            </Text>
          ) : null}
          {notes ? (
            <Text numberOfLines={2} style={[styles.extra, atEnd]}>
              {readable(notes)}
            </Text>
          ) : null}
          {deptName ? (
            <Text numberOfLines={2} maxFontSizeMultiplier={1.5} style={[styles.extra, atEnd]}>
              {inOneLine(deptName)}
            </Text>
          ) : null}
        </View>
      )}
      {!item.isWithheld && renderControls?.(item)}
    </Row>
  );
});
// Names the memoized component for developer tools.
RosterItem.displayName = 'RosterItem';

/**
 * The names have 3 parts of the width and the extras 2; if there are no extras, their view is
 * missing and the names take it all.
 */
const styles = StyleSheet.create({
  row: {
    ...centeredRow,
    gap: 10,
    minHeight: 64,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: '#555',
  },
  withheld: { opacity: 0.5 },
  state: { alignItems: 'center', gap: 4 },
  // Names stand below each other, whether or not there is a badge.
  badges: { minWidth: 24 },
  names: { flex: 3 },
  alias: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: 18 },
  detail: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: textBaseSize - 2 },
  extras: { flex: 2, alignItems: 'flex-end' },
  extra: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: 14 },
});
