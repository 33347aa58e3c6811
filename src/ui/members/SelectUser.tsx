/*
 * Lists those people of one department whom `members` names, sorted by presence and then by name.
 * The records, affiliations and presences come from the store, while the caller supplies the
 * department, the search text and the current choice. Without a single row a message takes the
 * place of the list.
 */
import sortBy from 'lodash/sortBy';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { presences } from '../../data/sets/memberSelectors';
import { useSelect } from '../../store/hooks';
import { markOf } from '../SelectOption';
import { absMiddle, font, fontColor, textBaseSize } from '../styles';
import { SvgUri } from '../SvgUri';
import { Roster } from './Roster';
import { byName, presenceOrder, rowOf, type RosterRow } from './rows';

type Properties = {
  /** The department whose people are listed, of these only. */
  source: string;
  members: ReadonlySet<string>;
  selected?: string;
  search: string;
  onPress: (user: RosterRow) => void;
};

/** Chooses one of the people of a department; those who are there come first. */
export const SelectUser = ({ source, members, selected, search, onPress }: Properties) => {
  const { t } = useTranslation();
  const entries = useSelect((state) => state.affiliations[source]);
  const users = useSelect((state) => state.users);
  const known = useSelect(presences);

  // An entry counts only if `members` holds it and the store has a record of that user; otherwise
  // the empty array makes `flatMap` drop it. A department without affiliations gives an empty
  // list.
  const people = useMemo(
    () => byName((entries ?? []).flatMap(({ user }) => (members.has(user) && users[user]) || [])),
    [entries, users, members],
  );
  const rows = useMemo(() => {
    const all = people.map((user) => rowOf(user, known[user.jid]));
    // `sortBy` is stable, so people of equal presence keep the order by name from above.
    return sortBy(all, presenceOrder);
  }, [people, known]);
  // Stays the same function until the choice changes.
  const renderControls = useCallback(
    ({ jid }: RosterRow) => <SvgUri width={26} height={26} svgXmlData={markOf(true, jid === selected)} />,
    [selected],
  );

  if (rows.length === 0) {
    return (
      <View style={absMiddle}>
        <Text style={styles.nobody}>{t('common:msg:noUsers')}</Text>
      </View>
    );
  }
  return (
    <Roster
      data={rows}
      searchText={search}
      isChoice
      selected={selected}
      renderControls={renderControls}
      onPress={onPress}
      message={({ length: count }) => t('common:msg:user:count', { count })}
    />
  );
};

const styles = StyleSheet.create({ nobody: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize } });
