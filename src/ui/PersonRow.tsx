/*
 * Draws one pressable row for a user, with optional content before and after the two names. It
 * keeps no state: the list that owns it says whether the row is checked and handles the press.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { getAlias } from '../core/alias';
import type { Theme } from '../core/themes';
import type { SetRecord } from '../data/sets/types';
import { Touch } from './Touch';
import { centeredRow, font, fontColor, textBaseSize } from './styles';

type Properties = {
  user: SetRecord;
  theme: Theme;
  role?: 'button' | 'checkbox' | 'radio';
  /**
   * Belongs to the checkbox and radio roles; a plain button leaves it undefined and so claims no
   * checked state.
   */
  checked?: boolean;
  /** What stands before the names. */
  mark?: ReactNode;
  /** What stands at the end of the row. */
  children?: ReactNode;
  onPress: (event: GestureResponderEvent) => void;
};

/** A user in a list that people pick from: the alias above the user name. */
export const PersonRow = ({ user, theme, role = 'button', checked, mark, children, onPress }: Properties) => (
  <Touch role={role} aria-checked={checked} onPress={onPress} style={styles.row}>
    {mark}
    <View style={styles.names}>
      <Text numberOfLines={1} style={[styles.alias, { color: theme.textColor.PRIMARY }]}>
        {getAlias(user)}
      </Text>
      <Text numberOfLines={1} style={styles.username}>
        {user.username}
      </Text>
    </View>
    {children}
  </Touch>
);

/**
 * `names` takes the width that `mark` and `children` leave over, so a long name is cut to its one
 * line instead of pushing them out. `minHeight` lets the row grow with larger letters.
 */
const styles = StyleSheet.create({
  row: {
    ...centeredRow,
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 15,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: '#555',
  },
  names: { flex: 1 },
  alias: { ...font.REGULAR, fontSize: 18 },
  username: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: textBaseSize - 2 },
});
