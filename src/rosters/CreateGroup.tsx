/*
 * Leads through two steps: a form that asks for a name, and the roster editor, whose save first
 * creates the set and then sends its people. CreateGroup holds the name and the create function
 * and hands both down, so they outlive a step back from the second view. Creating and sending the
 * roster can fail separately, and a set that was created stays known for the next try.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { toggleActiveGroup } from '../data/sets/actions';
import type { NewSet } from '../data/sets/newSet';
import { fetchAffiliations } from '../data/sets/rosters';
import type { Affiliations } from '../data/sets/rosterRules';
import { readRoute } from '../data/view/route';
import { isRightToLeft } from '../platform/direction';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { useBackKey } from '../ui/backKey';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { Inputs } from '../ui/Inputs';
import { ScreenTitle } from '../ui/members/ScreenTitle';
import { usePresence } from '../ui/members/usePresence';
import { useIsOpen } from '../ui/useIsOpen';
import { RosterEditor, toGroupsTab } from './RosterEditor';
import { createSet, rosterFailure, saveRoster, withoutNews, type Kind } from './save';

/** I lead what I create; in a group of an incident those do who lead the incident. */
const firstRoster = (parentJid?: string): Affiliations => {
  const { me, affiliations } = state();
  if (!parentJid) return { [me]: 'manager' };
  // If an incident has ann as 'manager', cem as 'manager-assistant' and ben as 'member', the
  // result holds ann as 'incident-manager' and cem as 'incident-manager-assistant', and ben is
  // left out. An incident whose entries are not known gives an empty roster.
  const leaders = (affiliations[parentJid] ?? []).filter(({ affiliation }) => affiliation.startsWith('manager'));
  return Object.fromEntries(leaders.map(({ user, affiliation }) => [user, `incident-${affiliation}`]));
};

type Creation = NewSet & { name: string; create: (name: string) => Promise<string>; onBack: () => void };

const CreateRoster = ({ name, type, parentJid, create, onBack }: Creation) => {
  const { t } = useTranslation();
  // Worked out once, so that RosterEditor gets the same object at each rendering. A new one every
  // time would make it compute its members and its rule again.
  const [roster] = useState(() => firstRoster(parentJid));
  /** What the server has created. A second try only sends the roster again. */
  const created = useRef<string>(undefined);
  const isOpen = useIsOpen();

  const save = (members: Affiliations) =>
    withoutNews(async (thenDispatch) => {
      // This runs at each save, also when an earlier one has created the set but failed with the
      // roster: create then gives the same JID again. A failure here returns no `saved`, which
      // keeps the editor open with its choices.
      try {
        created.current = await create(name);
      } catch {
        return { message: t('common:err:createFail', { name }) };
      }
      const jid = created.current;
      try {
        const refused = await saveRoster(type, jid, members);
        // Somebody who has left the screen during the request is not taken to the new set.
        if (isOpen()) thenDispatch(toggleActiveGroup(jid));
        // Not awaited, so the message about the success does not depend on this request.
        void thenDispatch(fetchAffiliations(jid));
        return { message: t('common:msg:createSuccess', { name }), saved: { jid, refused } };
      } catch (error) {
        return rosterFailure(error);
      }
    });
  // The way back leads to the name only while nothing has been created. Once the ref holds a JID,
  // it leads to the groups tab.
  return (
    <RosterEditor
      title={name}
      type={type}
      roster={roster}
      onBack={() => (created.current ? toGroupsTab() : onBack())}
      onSave={(members) => dispatch(save(members))}
    />
  );
};

const TITLES = {
  group: 'groupManager:createNewGroup',
  incident: 'groupManager:createNewIncident',
  subgroup: 'groupManager:createNewSubGroup',
};

/** Creates a group, an incident or a group of an incident: first its name, then its people. */
export const CreateGroup = () => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  // The first segment of the route is the kind, the second, if there is one, the JID of the
  // incident that the group will belong to. Both are read once, so a later change of the route
  // does not turn this screen into another one.
  const [[type, parentJid]] = useState(() => readRoute(state().route).segments as [Kind, string?]);
  const defaultDept = useSelect((current) => current.defaultDept);
  const [name, setName] = useState('');
  const [error, setError] = useState<string>();
  /** It knows what has become of earlier tries, also after a step back and under another name. */
  const [create] = useState(() => dispatch(createSet({ type, parentJid })));
  const [isNamed, setNamed] = useState(false);
  usePresence('createGroup', defaultDept);
  useBackKey(toGroupsTab);

  const goOn = () => {
    // A name of nothing but spaces trims to '' and leaves an error under the field. ' Night Watch
    // ' goes on as 'Night Watch', and it is stored that way, so the title and the request use the
    // same text.
    const trimmed = name.trim();
    setError(trimmed ? undefined : t('validators:nameRequired'));
    if (!trimmed) return;
    setName(trimmed);
    setNamed(true);
  };
  // Stepping back only resets isNamed. The name and the create function stay, but the roster
  // chosen so far goes with the view that held it.
  if (isNamed) return <CreateRoster name={name} type={type} parentJid={parentJid} create={create} onBack={() => setNamed(false)} />;
  return (
    <View style={styles.screen}>
      <ScreenTitle title={t(parentJid ? TITLES.subgroup : TITLES[type])} />
      <ClearOfTalk style={styles.form}>
        <ConfirmCancelButtons
          theme={theme}
          handleAction={goOn}
          handleActionIcon={isRightToLeft() ? 'angle-left' : 'angle-right'}
          handleActionIconSize={32}
          handleRequestClose={toGroupsTab}
        />
        <Inputs.Default
          autoFocus
          label={t('common:labels:name')}
          value={name}
          error={error}
          onChange={setName}
          onSubmitEditing={goOn}
          style={styles.name}
        />
      </ClearOfTalk>
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1 },
  form: { justifyContent: 'flex-end', padding: 15 },
  name: { minHeight: 65 },
});
