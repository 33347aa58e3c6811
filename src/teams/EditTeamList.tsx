/*
 * Lets the user edit a team list in a working copy and hands the result over only on saving. The
 * loaded list goes through useCopy, which yields the stored members, the edited ones and one
 * function, change, through which taps, the long-press menu and newly picked people alter the
 * copy. The screen shows either the picker or the list; the copy belongs to the component around
 * both, so it survives the switch. Saving passes both states to saveList and closes the editor
 * only on success.
 */
import { useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { mapValues } from '../core/utils';
import { without } from '../core/without';
import { nextForAll, type Affiliations, type AffiliationRule } from '../data/sets/rosterRules';
import { listedMembers, newMember, type ListedMember, type ListedMembers } from '../data/teamLists/members';
import { TabIcons } from '../icons/tabs';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { ConfirmCancelButtons, type ConfirmCancelHandle } from '../ui/ConfirmCancelButtons';
import { IconButton } from '../ui/IconButton';
import { AddUsers } from '../ui/members/AddUsers';
import { ScreenTitle } from '../ui/members/ScreenTitle';
import { useDepartments } from '../ui/members/useDeptsTree';
import { Spinner } from '../ui/Spinner';
import { spinner, TAB_BAR_HEIGHT } from '../ui/styles';
import { useIsOpen } from '../ui/useIsOpen';
import { afterTap, saveList, showMemberMenu } from './editing';
import { TeamList } from './TeamList';
import { useTeamList } from './useTeamList';

/**
 * Kept outside the component so that useDepartments gets the same object on each render.
 */
const RIGHTS = { visibility: true, member_drafting: true };

/**
 * With base sensitivity "anna", "Anna" and "ánna" count as equal. One collator serves all
 * comparisons, since building one for each pair would be slow.
 */
const collator = new Intl.Collator(undefined, { sensitivity: 'base' });
/**
 * A missing username compares as empty text and so comes first.
 */
const compareByUsername = (a: ListedMember, b: ListedMember) => collator.compare(a.username ?? '', b.username ?? '');

/**
 * An affiliation that was asked for wins; otherwise the tap moves on from the present one, where a
 * missing one counts as "none".
 */
const mark: AffiliationRule = ({ affiliation = 'none' }, wanted) => wanted ?? nextForAll('teamList', affiliation);

/** Until something is changed the copy follows the list. From then on it keeps the list from which it was made. */
const useCopy = (jid: string) => {
  const { data } = useTeamList(jid);
  const stored = useMemo(() => listedMembers(data), [data]);
  // Undefined means that nothing has been changed yet.
  const [copy, setCopy] = useState<{ stored: ListedMembers; edited: ListedMembers }>();
  // The default applies only to the first edit, and it is then that the stored list is frozen
  // beside the copy. Say the list holds A and A is removed: stored stays {A}, edited becomes {},
  // and a reload that brings B alters neither. The updater form lets several edits in one batch
  // build on each other.
  const change = (edit: (members: ListedMembers) => ListedMembers) =>
    setCopy((current = { stored, edited: stored }) => ({ ...current, edited: edit(current.edited) }));
  return { ...(copy ?? { stored, edited: stored }), change };
};

/** Changes who is on a team list, and what each becomes in a set. Nothing is sent before it is saved. */
export const EditTeamList = ({ jid, onClose }: { jid: string; onClose: () => void }) => {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  const theme = useSelect((current) => current.theme);
  const depts = useDepartments(RIGHTS);
  const { stored, edited, change } = useCopy(jid);
  const [isAdding, setAdding] = useState(false);
  const [saving, setSaving] = useState(false);
  const buttons = useRef<ConfirmCancelHandle>(null);
  const isOpen = useIsOpen();

  // No affiliation means that the member leaves the copy altogether; otherwise only the
  // affiliation is replaced and the rest of the entry stays.
  const setAffiliation = (member: string, affiliation: string | undefined) =>
    change((members) => (affiliation ? { ...members, [member]: { ...members[member], affiliation } } : without(members, member)));
  const addUsers = (picked: Affiliations) => {
    // Read at the moment of the tap, so the screen need not subscribe to all users and
    // departments.
    const { users, depts: known } = state();
    const added = mapValues(picked, (_, user) => {
      // Each picked JID must have a record among the users: destructuring undefined would throw.
      const { defaultDept = '' } = users[user];
      return newMember(users[user], depts[defaultDept] ?? known[defaultDept]?.name);
    });
    // The present members are spread last, so whoever is already listed keeps the existing entry.
    // With A listed and A and B picked, only B is new.
    change((members) => ({ ...added, ...members }));
    setAdding(false);
  };
  const save = async () => {
    buttons.current?.disable();
    setSaving(true);
    const isSaved = await dispatch(saveList(jid, edited, stored));
    // The screen may have gone during the request; then neither its state nor its owner is to be
    // touched.
    if (!isOpen()) return;
    if (isSaved) return onClose();
    // After a failure the copy is still there, so the user can go on editing or save again.
    setSaving(false);
    buttons.current?.enable();
  };

  if (isAdding) {
    return (
      <View style={styles.screen}>
        <AddUsers
          type="teamList"
          groupJid={jid}
          members={mapValues(edited, ({ affiliation = 'member' }) => affiliation)}
          depts={depts}
          onChangeAffiliation={mark}
          onDone={addUsers}
          onCancel={() => setAdding(false)}
        />
      </View>
    );
  }
  return (
    <View style={styles.screen}>
      <ScreenTitle title={t('common:labels:teamListManager')}>
        <IconButton
          svgFunction={TabIcons.newIcon(QM_GREEN)}
          svgWidth={34}
          svgHeight={34}
          btnStyle={styles.add}
          disabled={saving}
          onPress={() => setAdding(true)}
          accessibilityLabel={t('common:actions:addUsers')}
        />
      </ScreenTitle>
      {/* What is changed now would not be saved. */}
      <TeamList
        members={edited}
        order={compareByUsername}
        isEditor
        onPress={saving ? undefined : (member) => setAffiliation(member, afterTap(edited[member]))}
        onLongPress={saving ? undefined : (member) => showMemberMenu(edited[member], (next) => setAffiliation(member, next))}
      />
      <ConfirmCancelButtons ref={buttons} theme={theme} handleAction={save} handleRequestClose={onClose} style={styles.buttons} />
      {saving && <Spinner {...spinner({ height })} />}
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, marginTop: TAB_BAR_HEIGHT },
  add: { width: 50, minHeight: 50 },
  buttons: { flexDirection: 'row', marginTop: 2, marginBottom: 10 },
});
