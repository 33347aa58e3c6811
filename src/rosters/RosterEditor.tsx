/*
 * Lets a person change a roster that others may be changing at the same time. It never treats the
 * list on the screen as the whole truth: it compares the list with the roster it was made from,
 * and lays only the differences over the newest roster when saving. The view for adding people
 * replaces the list, so the differences are moved into `edited` before and go into the new list
 * afterwards. What saving means is up to onSave, whose outcome decides whether the screen stays or
 * leaves.
 */
import pickBy from 'lodash/pickBy';
import { useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { getDisplayName } from '../core/jid';
import { without } from '../core/without';
import { rosterRule, type Affiliations } from '../data/sets/rosterRules';
import { setByJid } from '../data/sets/selectors';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { TabIcons } from '../icons/tabs';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import type { Refused } from '../ui/applyTeamList';
import { ConfirmCancelButtons, type ConfirmCancelHandle } from '../ui/ConfirmCancelButtons';
import { IconButton } from '../ui/IconButton';
import { AddUsers } from '../ui/members/AddUsers';
import { ListInteractions } from '../ui/members/ListInteractions';
import { RosterList, type RosterListHandle } from '../ui/members/RosterList';
import { ScreenTitle } from '../ui/members/ScreenTitle';
import { useDepartments } from '../ui/members/useDeptsTree';
import { RefusedWindow } from '../ui/RefusedWindow';
import { Spinner } from '../ui/Spinner';
import { spinner } from '../ui/styles';
import { useIsOpen } from '../ui/useIsOpen';
import type { Kind, Outcome } from './save';

const RIGHTS = { visibility: true, member_drafting: true, member_inviting: true };

export const toGroupsTab = () => void dispatch(setRoute(ROUTES.groups));

const nameOf = (jid: string) => {
  // Somebody the store does not know is still named, by JID.
  const set = setByJid(state(), jid);
  return set ? getDisplayName(set) : jid;
};

type Properties = {
  title: string;
  type: Kind;
  /** The set, once there is one. */
  groupJid?: string;
  /** What everybody is without the changes of this screen. Others may change it meanwhile. */
  roster: Affiliations;
  /** Without it there is no way back but the cancel button. */
  onBack?: () => void;
  /** Saves the roster. Gives nothing when the person has signed out meanwhile. */
  onSave: (members: Affiliations) => Promise<Outcome | undefined>;
};

/** The people of a group or an incident, old or new, and the way to add others. What was chosen stays until it is saved. */
export const RosterEditor = ({ title, type, groupJid, roster, onBack, onSave }: Properties) => {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  const theme = useSelect((current) => current.theme);
  const depts = useDepartments(RIGHTS);
  const list = useRef<RosterListHandle>(null);
  const buttons = useRef<ConfirmCancelHandle>(null);
  // Changes carried over from before the last look for more people. Newer ones exist only in the
  // list until changes() reads them.
  const [edited, setEdited] = useState<Affiliations>({});
  /** The roster from which the list was made: it does not hear who has joined or left since. */
  const [listed, setListed] = useState(roster);
  const [isAdding, setAdding] = useState(false);
  const [saving, setSaving] = useState(false);
  const isOpen = useIsOpen();
  const [notAdded, setNotAdded] = useState<Refused>();

  // Own changes win over the stored roster. This is what a newly mounted list starts with.
  const members = useMemo(() => ({ ...roster, ...edited }), [roster, edited]);
  const onChangeAffiliation = useMemo(() => rosterRule(type, roster), [type, roster]);

  // If `listed` has ben and cem as 'member' and the list now has cem as 'manager-assistant', the
  // result is cem alone. Earlier edits are found again, because the list was made with them while
  // `listed` was not. Only people in the list are looked at, so somebody missing from it is not
  // reported as a change. Without a list the result is empty.
  const changes = () => pickBy(list.current?.members, (affiliation, jid) => affiliation !== listed[jid]);
  const showUserPicker = () => {
    // This has to read the list before it gives way to the other view. Replacing `edited` instead
    // of adding to it loses nothing, since the list contains the earlier edits, and it drops a
    // change that has been taken back.
    setEdited(changes());
    setAdding(true);
  };
  const showList = (picked: Affiliations = {}) => {
    // What was picked wins over an earlier edit of the same person. Cancelling passes nothing, so
    // the edits stay as they were.
    setEdited({ ...edited, ...picked });
    // The list is about to be made from the present roster, so that becomes the new base. With the
    // old one, somebody who joined in the meantime would look like a change made here.
    setListed(roster);
    setAdding(false);
  };
  // Starting from the newest roster keeps what others did: a member they took out is not in it and
  // comes back only if changed here. Where both changed the same person, the choice on this screen
  // wins.
  const newRoster = () => ({ ...without(roster, state().defaultDept), ...changes() });
  const save = async () => {
    // Disabled before the request starts, so that a second press does not send the roster twice.
    buttons.current?.disable();
    setSaving(true);
    const outcome = await onSave(newRoster());
    if (outcome) flashMessage(outcome.message);
    // The message above appears even if the screen has closed meanwhile. Everything below belongs
    // to the open screen: its state, its buttons and the move to the groups tab, which would
    // otherwise pull the person away from somewhere else.
    if (!isOpen()) return;
    setSaving(false);
    buttons.current?.enable();
    // Nothing was saved, so the editor stays open with its changes for another try.
    if (!outcome?.saved) return;
    const { jid, refused } = outcome.saved;
    if (refused.length === 0) return toGroupsTab();
    // The roster is saved, but some were not let in. The window names them first, and closing it
    // leads to the groups tab.
    setNotAdded({ name: nameOf(jid), users: refused.map(nameOf).join(', ') });
  };

  // This takes the place of the whole screen, so the list and the buttons are unmounted meanwhile.
  // onCancel calls showList without arguments, so nothing it is given can pass for picked people.
  if (isAdding) {
    return (
      <AddUsers
        type={type}
        groupJid={groupJid}
        members={members}
        depts={depts}
        onChangeAffiliation={onChangeAffiliation}
        onDone={showList}
        onCancel={() => showList()}
      />
    );
  }
  // While a save is running, the way back does nothing, and neither the add button nor the list
  // takes a press.
  return (
    <View style={styles.screen}>
      <ScreenTitle title={title} onBack={onBack && (() => saving || onBack())}>
        <IconButton
          svgFunction={TabIcons.newIcon(QM_GREEN)}
          svgWidth={34}
          svgHeight={34}
          btnStyle={styles.add}
          disabled={saving}
          onPress={showUserPicker}
          accessibilityLabel={t('common:actions:addUsers')}
        />
      </ScreenTitle>
      {/* What is changed now would not be saved. */}
      <View style={styles.people} pointerEvents={saving ? 'none' : 'auto'}>
        <ListInteractions
          onFilterText={(text) => list.current?.filterList(text)}
          onFilterOptions={(keys) => list.current?.filterBy(keys)}
          rosterType={type}
        />
        <RosterList
          ref={list}
          groupJid={groupJid}
          type={type}
          members={members}
          availableDepts={depts}
          onChangeAffiliation={onChangeAffiliation}
          footerMessage={({ length: count }) => t('common:msg:user:count', { count })}
        />
      </View>
      <ConfirmCancelButtons ref={buttons} theme={theme} handleAction={save} handleRequestClose={toGroupsTab} style={styles.buttons} />
      {saving && <Spinner {...spinner({ height })} />}
      {notAdded && <RefusedWindow refused={notAdded} onClose={toGroupsTab} />}
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 5 },
  people: { flex: 1 },
  add: { width: 50, minHeight: 50 },
  buttons: { flexDirection: 'row', marginTop: 2, marginBottom: 10 },
});
