/*
 * Lets the user go through departments, mark people with an affiliation and hand the marked ones
 * to the caller. The marks live in RosterList and are reached through a ref, while this screen
 * keeps just the state of the button for all and whether something is loading. ListInteractions
 * reports a search, a filter or another department, and each is passed on to the list. Confirming
 * reads the marks from the list at that moment; cancelling asks first if there are some.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import { pickBy } from '../../core/utils';
import { nextForAll, type AffiliationRule, type Affiliations, type RosterKind } from '../../data/sets/rosterRules';
import { confirmFirst } from '../../data/view/menu';
import { userTypeIcon } from '../../icons/choice';
import { CommonIcons } from '../../icons/common';
import { state } from '../../store/access';
import { useBackKey } from '../backKey';
import { IconButton } from '../IconButton';
import { Spinner } from '../Spinner';
import { spinner } from '../styles';
import { affiliationName } from './affiliationName';
import { ListInteractions } from './ListInteractions';
import { RosterList, type RosterListHandle } from './RosterList';
import type { RosterRow } from './rows';
import { ScreenTitle } from './ScreenTitle';

/**
 * Per state of the button for all: the text of the footer, and the name under which that text
 * expects the number of marked people. Other states fall back on ANY.
 */
const COUNTED: Record<string, { key: string; field: string }> = {
  invited: { key: 'common:msg:user:countInvitedOf', field: 'invited' },
  member: { key: 'common:msg:user:countMembersOf', field: 'members' },
  'manager-assistant': { key: 'common:msg:user:countManagerAssistantOf', field: 'managerAssistants' },
};
const ANY = { key: 'common:msg:user:countSelectedOf', field: 'selected' };

type Properties = {
  type: RosterKind;
  /** The set or team list to which they are added, if it is there already. */
  groupJid?: string;
  /** Who belongs to it, and is not offered. */
  members: Affiliations;
  /** Department → name, of those whose people can be added. */
  depts: Record<string, string>;
  onChangeAffiliation: AffiliationRule;
  /** Gets what was marked. */
  onDone: (picked: Affiliations) => void;
  onCancel: () => void;
};

/** Where one looks for people in the departments and marks those who are to be added. */
export const AddUsers = ({ type, groupJid, members, depts, onChangeAffiliation, onDone, onCancel }: Properties) => {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  // Calls through this ref do nothing until the list is mounted, hence the question marks after
  // current.
  const list = useRef<RosterListHandle>(null);
  const [forAll, setForAll] = useState('none');
  const [loading, setLoading] = useState(false);

  // The new value goes to the list directly, because forAll itself still has the old one until the
  // next render.
  const changeAll = () => {
    const next = nextForAll(type, forAll);
    setForAll(next);
    list.current?.bulkAffiliationChange(next);
  };
  // The button for all goes back to 'none' with another department, except when a list that is no
  // teamList shows the default department. This sets back the button alone; the marks are left to
  // the list.
  const showUsers = (dept: string | undefined, people: string[]) => {
    if (type === 'teamList' || dept !== state().defaultDept) setForAll('none');
    list.current?.handleDeptChange(dept, people);
  };
  // People marked 'none' are left out: of { a: 'member', b: 'none' } onDone gets { a: 'member' }.
  const finish = () => onDone(pickBy(list.current?.members, (affiliation) => affiliation !== 'none'));
  // Leaves at once if the list holds no entries; otherwise onCancel waits until the question has
  // been confirmed. The back key takes the same way as the button, so neither drops marks unasked.
  const cancel = () => {
    if (Object.keys(list.current?.members ?? {}).length === 0) return onCancel();
    confirmFirst(t('common:msg:confirmChanges'), onCancel);
  };
  useBackKey(cancel);
  // Gives the footer its text from the rows shown and the marks. With forAll 'member', rows a and
  // b, and marks a: 'member', b: 'none', c: 'member', two are counted (a and c) out of three, as
  // the Set joins c to the rows and takes a once. With forAll 'none', everyone with a mark other
  // than 'none' is counted. If nobody is counted, the text gives just the number of rows.
  const count = (rows: readonly RosterRow[], marks: Affiliations) => {
    const { key, field } = COUNTED[forAll] ?? ANY;
    const counted = Object.keys(pickBy(marks, (mark) => (forAll in COUNTED ? mark === forAll : mark !== 'none')));
    if (counted.length === 0) return t('common:msg:user:count', { count: rows.length });
    // Also those who were marked in another list.
    return t(key, { count: new Set([...counted, ...rows.map(({ jid }) => jid)]).size, [field]: counted.length });
  };

  return (
    <View style={styles.screen}>
      <ScreenTitle title={t('common:actions:addUsers')}>
        <IconButton
          svgFunction={CommonIcons.cancelIcon()}
          btnStyle={styles.cancel}
          onPress={cancel}
          accessibilityLabel={t('common:actions:cancel')}
        />
        <IconButton
          iconName="check"
          iconSize={20}
          iconColor={QM_LIGHT_GREEN}
          btnStyle={styles.done}
          onPress={finish}
          accessibilityLabel={t('common:actions:confirm')}
        />
      </ScreenTitle>
      <ListInteractions
        onFilterText={(text) => list.current?.filterList(text)}
        onFilterOptions={(keys) => list.current?.filterBy(keys)}
        rosterType={type}
        source={{ depts, onDeptChange: showUsers, onLoading: setLoading }}
      >
        <IconButton
          svgFunction={userTypeIcon(type, forAll)}
          svgWidth={28}
          svgHeight={28}
          onPress={changeAll}
          accessibilityLabel={`${t('common:actions:selectAll')}, ${affiliationName(forAll)}`}
        />
      </ListInteractions>
      <RosterList
        ref={list}
        groupJid={groupJid}
        type={type}
        membersToFilter={members}
        availableDepts={depts}
        onChangeAffiliation={onChangeAffiliation}
        footerMessage={count}
      />
      {loading && <Spinner {...spinner({ height })} />}
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 5 },
  cancel: { width: 50, minHeight: 50 },
  done: { width: 75, minHeight: 50, marginStart: 10 },
});
