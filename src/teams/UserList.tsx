/*
 * Turns the affiliations of one set into sorted, searchable rows. The entries are first cut down
 * to people and joined with their user records, then each person gets presence and department, and
 * `Roster` receives the rows together with `containsText` as its filter. The work is split over
 * two memos, so a change of presence sorts anew without joining the records again. A tap writes
 * the set and the person into the route, from which the profile screen reads them back.
 */
import sortBy from 'lodash/sortBy';
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { isDeptJid } from '../core/jid';
import { isFound } from '../core/utils';
import { presences } from '../data/sets/memberSelectors';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Roster } from '../ui/members/Roster';
import { Affiliation } from '../ui/members/RosterItem';
import { byName, presenceOrder, rowOf, type RosterRow } from '../ui/members/rows';
import { usePresence } from '../ui/members/usePresence';
import { SearchBox } from '../ui/SearchBox';

/** Sets that belong to the set. */
const NO_PEOPLE = ['group', 'incident'];

/**
 * An empty search gives back the same array, not a copy. Otherwise the fields listed here are the
 * ones that can match, so a new searchable column has to be added here.
 */
const containsText = (rows: readonly RosterRow[], search = '') =>
  search
    ? rows.filter(({ username, alias, notes, status, deptName }) => isFound(search, username, alias, notes, status?.value, deptName))
    : rows;

type Properties = {
  /**
   * The key into `affiliations`, and the part of the profile route that later leads back to this
   * roster.
   */
  set: string;
  /** The kind of set, for the badges. */
  type?: string;
};

/** The members of a set, those who are there first. A tap opens the profile. */
export const UserList = ({ set, type }: Properties) => {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const entries = useSelect((state) => state.affiliations[set]);
  const users = useSelect((state) => state.users);
  const depts = useSelect((state) => state.depts);
  const known = useSelect(presences);
  usePresence(`roster ${set}`, set);

  const members = useMemo(() => {
    const people = (entries ?? []).filter(({ user, affiliation }) => !NO_PEOPLE.includes(affiliation) && !isDeptJid(user));
    // The map leaves one entry for each person. If somebody is listed twice, first as member and
    // then as manager, the first place in the order stays but the affiliation is manager.
    const places = new Map(people.map(({ user, affiliation }) => [user, affiliation]));
    // Somebody whose user record is not in the store is left out; the row appears once `users`
    // holds the record.
    return byName([...places.keys()].flatMap((jid) => users[jid] ?? [])).map((user) => ({ user, affiliation: places.get(user.jid) }));
  }, [entries, users]);
  const rows = useMemo(() => {
    const all = members.map(({ user, affiliation }) => {
      // The alias of the department goes before its name, and without either the row gets none.
      const dept = depts[user.defaultDept ?? ''];
      return rowOf(user, known[user.jid], affiliation, dept?.alias || dept?.name);
    });
    // `sortBy` is stable, so rows that `presenceOrder` ranks alike stay in the name order that
    // `members` already has.
    return sortBy(all, presenceOrder);
  }, [members, known, depts]);
  // Keeps its identity while `type` is the same, so a keystroke in the search box does not hand
  // `Roster` a new renderer.
  const renderBadge = useCallback(({ affiliation }: RosterRow) => <Affiliation type={type} affiliation={affiliation} />, [type]);
  const open = useCallback(({ jid }: RosterRow) => void dispatch(setRoute(routeTo(ROUTES.userProfile, [set, jid]))), [set]);

  return (
    <View style={styles.fill}>
      <SearchBox value={search} onChange={setSearch} />
      <Roster
        data={rows}
        searchText={search}
        filterFn={containsText}
        renderBadge={renderBadge}
        onPress={open}
        message={({ length: count }) => t('common:msg:user:count', { count })}
      />
    </View>
  );
};

const styles = StyleSheet.create({ fill: { flex: 1 } });
