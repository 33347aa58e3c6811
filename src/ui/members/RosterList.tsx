import sortBy from 'lodash/sortBy';
import { useCallback, useImperativeHandle, useMemo, useRef, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { getAlias } from '../../core/alias';
import { without } from '../../core/without';
import { colleagues, presences } from '../../data/sets/memberSelectors';
import { isAtHand } from '../../data/sets/presence';
import type { AffiliationRule, Affiliations, RosterKind } from '../../data/sets/rosterRules';
import type { SetRecord } from '../../data/sets/types';
import { showModal } from '../../data/view/slices';
import { userTypeIcon } from '../../icons/choice';
import { dispatch, state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { absMiddle, font, fontColor, textBaseSize } from '../styles';
import { SvgUri } from '../SvgUri';
import { affiliationName } from './affiliationName';
import type { FilterKey } from './filters';
import { Roster, type RosterHandle } from './Roster';
import { rowOf, type RosterRow } from './rows';
import { useFilter } from './useFilter';
import { usePresence } from './usePresence';

export type RosterListHandle = {
  /** The roster as it stands here, or, where people are added, the marks that were made. */
  members: Affiliations;
  /** Lists the people of another department, or those whom a search has found. */
  handleDeptChange: (dept: string | undefined, people: string[]) => void;
  filterList: (text: string) => void;
  filterBy: (keys: FilterKey[]) => void;
  /** For the rows that are shown, as far as each may have it. */
  bulkAffiliationChange: (affiliation: string) => void;
};

type Properties = {
  ref?: Ref<RosterListHandle>;
  /** The set whose roster this is. */
  groupJid?: string;
  type: RosterKind;
  /** The roster to edit. Later changes of it do not reach the list. */
  members?: Affiliations;
  /** Where people are added: those who belong to the set already. */
  membersToFilter?: Affiliations;
  availableDepts: Record<string, string>;
  onChangeAffiliation: AffiliationRule;
  footerMessage: (rows: readonly RosterRow[], members: Affiliations) => string;
};

const MAY_TRANSFER = ['manager', 'incident-manager', 'incident-manager-assistant'];

/**
 * The people of a set, or those who can be added to it, with what each is there. It keeps every change to itself: its screen
 * reads them when the person confirms.
 */
export const RosterList = (properties: Properties) => {
  const { ref, groupJid, type, membersToFilter, availableDepts, onChangeAffiliation, footerMessage } = properties;
  const { t } = useTranslation();
  const me = useSelect((current) => current.me);
  const defaultDept = useSelect((current) => current.defaultDept);
  const known = useSelect(presences);
  const depts = useSelect((current) => current.depts);
  const users = useSelect((current) => current.users);
  // The department itself is an entry of some rosters.
  const [members, setMembers] = useState(() => without(properties.members ?? {}, defaultDept));
  const [candidates, setCandidates] = useState(() => (membersToFilter ? colleagues(state()) : []));
  const [watched, setWatched] = useState(groupJid);
  const { text, filterFn, filterList, filterBy } = useFilter();
  const roster = useRef<RosterHandle>(null);

  const byName = useMemo(() => {
    const shown = membersToFilter ? candidates.filter((jid) => !(jid in membersToFilter)) : Object.keys(members);
    const people = shown.flatMap((jid) => users[jid] ?? []);
    return sortBy(people, (user) => getAlias(user).toLowerCase());
  }, [membersToFilter, candidates, members, users]);
  // A search finds people of several departments.
  const homes = useMemo(() => (membersToFilter ? byName.flatMap((user) => user.defaultDept ?? []).sort() : []), [membersToFilter, byName]);
  usePresence('roster', watched, defaultDept, ...homes);
  const rows = useMemo(() => {
    const deptOf = ({ defaultDept: dept = '' }: SetRecord) => availableDepts[dept] ?? depts[dept]?.name ?? t('common:labels:unknown');
    const all = byName.map((user) => rowOf(user, known[user.jid], members[user.jid] ?? 'none', deptOf(user)));
    return sortBy(all, (row) => !isAtHand(row));
  }, [byName, known, members, availableDepts, depts, t]);

  // A row is drawn again when its person changes; so what all rows are given stays the same.
  const press = useCallback(
    (row: RosterRow) => {
      const next = onChangeAffiliation(row);
      if (next !== row.affiliation) setMembers((current) => ({ ...current, [row.jid]: next }));
    },
    [onChangeAffiliation],
  );
  const transfer = useCallback(
    (row: RosterRow) => {
      if (row.affiliation !== 'manager-assistant') return;
      const onSubmit = () => {
        setMembers((current) => {
          const manager = Object.keys(current).find((jid) => current[jid] === 'manager');
          return { ...current, ...(manager && { [manager]: 'manager-assistant' }), [row.jid]: 'manager' };
        });
        return true;
      };
      dispatch(showModal({ type: 'confirm', label: t('mobile:transferManager', { name: row.alias || row.username }), onSubmit }));
    },
    [t],
  );
  const renderControls = useCallback(
    ({ affiliation }: RosterRow) => (
      <View role="img" aria-label={affiliationName(affiliation)}>
        <SvgUri width={28} height={28} svgXmlData={userTypeIcon(type, affiliation)} />
      </View>
    ),
    [type],
  );

  const mayTransfer = !membersToFilter && MAY_TRANSFER.includes(properties.members?.[me] ?? '');
  const bulkAffiliationChange = (wanted: string) => {
    const shown = roster.current?.getData() ?? [];
    const changed = shown.map((row) => [row.jid, onChangeAffiliation(row, wanted), row.affiliation]);
    const changes = Object.fromEntries(changed.filter(([, next, before]) => next !== before));
    setMembers((current) => ({ ...current, ...changes }));
  };
  const handleDeptChange = (dept: string | undefined, found: string[]) => {
    if (dept) setWatched(dept);
    setCandidates(found);
  };
  useImperativeHandle(ref, () => ({ members, handleDeptChange, filterList, filterBy, bulkAffiliationChange }));

  if (rows.length === 0) {
    return (
      <View style={absMiddle}>
        <Text style={styles.nobody}>{t('memberManager:noResults')}</Text>
      </View>
    );
  }
  return (
    <Roster
      ref={roster}
      data={rows}
      searchText={text}
      filterFn={filterFn}
      renderControls={renderControls}
      onPress={press}
      onLongPress={mayTransfer ? transfer : undefined}
      message={(shown) => footerMessage(shown, members)}
    />
  );
};

const styles = StyleSheet.create({ nobody: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize } });
