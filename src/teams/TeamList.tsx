/*
 * Turns the members of a team list into sorted roster rows and shows them under a filter bar, for
 * reading as well as for editing. rowFor merges each member with the user's record in the store,
 * and the caller's order decides the sequence. Whether the server supports affiliations in team
 * lists decides what a row shows: their icons and notes, or in the editor just a cross for
 * removal. Taps are reported to the caller by JID; nothing is changed here.
 */
import type { TFunction } from 'i18next';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { weakMapMemoize } from 'reselect';
import { QM_SILVER } from '../core/colors';
import { getAlias } from '../core/alias';
import type { SetRecord } from '../data/sets/types';
import type { ListedMember, ListedMembers } from '../data/teamLists/members';
import { CommonIcons } from '../icons/common';
import { useSelect } from '../store/hooks';
import { ListInteractions } from '../ui/members/ListInteractions';
import { Roster } from '../ui/members/Roster';
import { byName, type RosterRow } from '../ui/members/rows';
import { useFilter } from '../ui/members/useFilter';
import { SvgUri } from '../ui/SvgUri';

/**
 * The icons are functions, so they are made only when a badge is drawn. An affiliation without an
 * entry here gets neither icon nor note.
 */
const BADGES: Record<string, { icon: () => string; label: string } | undefined> = {
  member: { icon: () => CommonIcons.individualOutlineIcon(QM_SILVER), label: 'memberManager:affiliations:member' },
  'manager-assistant': { icon: CommonIcons.silverCrownIcon, label: 'memberManager:affiliations:manager-assistant' },
  none: { icon: () => CommonIcons.leaveIcon(QM_SILVER), label: 'teamList:removeFromGroupIncident' },
  deleted: { icon: CommonIcons.unaffiliated, label: 'teamList:deleteFromTeamList' },
};

/** What somebody becomes where the list is applied. The row says it in words, too. */
const TeamListAffiliation = ({ affiliation = 'member' }: { affiliation?: string }) => {
  const badge = BADGES[affiliation];
  return badge ? <SvgUri width={24} height={24} svgXmlData={badge.icon()} /> : null;
};

/** It stays the same object while nothing in it has changed. What the list does not say, the person's own record may. */
const rowFor = weakMapMemoize((member: ListedMember, user: SetRecord | undefined, t: TFunction | undefined): RosterRow => {
  const { jid, username, allowed, affiliation = 'member', activeDept } = member;
  const badge = BADGES[affiliation];
  // Of somebody who may not be seen, just the JID and the username are passed on. For all others
  // the list's own words come first and empty text counts as missing: with an alias of "" the
  // user's alias is taken, and failing that the username.
  if (!allowed) return { jid, username, isWithheld: true };
  return {
    jid,
    username,
    affiliation,
    notes: badge && t?.(badge.label),
    alias: member.alias || getAlias(user) || username,
    firstName: member.firstName || user?.firstName,
    lastName: member.lastName || user?.lastName,
    deptName: activeDept,
  };
});

type Properties = {
  members: ListedMembers;
  order: (a: ListedMember, b: ListedMember) => number;
  /** Where the list can be changed, in which each row shows what a tap changes. */
  isEditor?: boolean;
  /**
   * Without a handler the rows get none either; the editor uses this to block changes while it
   * saves.
   */
  onPress?: (jid: string) => void;
  onLongPress?: (jid: string) => void;
};

/** The people of a team list, with the bar that filters them. */
export const TeamList = ({ members, order, isEditor, onPress, onLongPress }: Properties) => {
  const { t } = useTranslation();
  const users = useSelect((state) => state.users);
  const hasAffiliations = useSelect(({ capabilities }) => !!capabilities.Groups?.TeamListAffiliations);
  const { text, filterFn, filterList, filterBy } = useFilter();
  const rows = useMemo(() => {
    // The translator is passed only where affiliations are supported; without it the rows carry no
    // note.
    const all = byName(Object.values(members).map((member) => rowFor(member, users[member.jid], hasAffiliations ? t : undefined)));
    // Looks up members by the JID of the row, so the keys of members must be the JIDs of their
    // entries. Sorting is stable: two people whom the order holds equal, such as two managers'
    // assistants in the reading view, stay sorted as byName left them.
    return all.sort((a, b) => order(members[a.jid], members[b.jid]));
  }, [members, users, order, hasAffiliations, t]);

  // Plain members get no badge, as that is the usual case. Withheld rows have no affiliation and
  // get none either.
  const renderBadge = useCallback(
    ({ affiliation }: RosterRow) => affiliation && affiliation !== 'member' && <TeamListAffiliation affiliation={affiliation} />,
    [],
  );
  // In the editor each row has an icon, even a plain member, since it shows what a tap changes.
  const renderControls = useCallback(
    ({ affiliation }: RosterRow) =>
      hasAffiliations ? (
        <TeamListAffiliation affiliation={affiliation} />
      ) : (
        <View role="img" aria-label={t('teamList:deleteFromTeamList')}>
          <SvgUri width={15} height={15} svgXmlData={CommonIcons.cancelIcon()} />
        </View>
      ),
    [hasAffiliations, t],
  );
  // Keeps an absent handler absent instead of wrapping it, and gives the roster the same function
  // until the caller's changes.
  const press = useMemo(() => onPress && (({ jid }: RosterRow) => onPress(jid)), [onPress]);
  const longPress = useMemo(() => onLongPress && (({ jid }: RosterRow) => onLongPress(jid)), [onLongPress]);
  // Badges are for reading and controls for editing, so a row never has both.
  return (
    <View style={styles.fill}>
      <ListInteractions onFilterText={filterList} onFilterOptions={filterBy} rosterType="teamList" />
      <Roster
        data={rows}
        searchText={text}
        filterFn={filterFn}
        renderBadge={isEditor || !hasAffiliations ? undefined : renderBadge}
        renderControls={isEditor ? renderControls : undefined}
        onPress={press}
        onLongPress={longPress}
        message={({ length: count }) => t('common:msg:user:count', { count })}
      />
    </View>
  );
};

const styles = StyleSheet.create({ fill: { flex: 1 } });
