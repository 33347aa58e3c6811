/*
 * Shows a modal in which one person or one device is picked, hands its JID to the owner and then
 * asks to be closed. The outer component keys the picker by the default department; the picker
 * holds the state of the people and passes it to the content, which draws the header, the search
 * field, the list and the department selector. `dept` and `members` belong together: the list
 * takes the entries of that department from the store and shows those whom the answer named. The
 * first request, a retry and the choice of another department all go through `load`.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { flashMessage } from '../../core/flashMessage';
import { getDisplayName } from '../../core/jid';
import { deptPermissions } from '../../data/rights/selectors';
import type { DepartmentRights } from '../../data/sets/departments';
import { fetchPeople } from '../../data/sets/rosters';
import { isRefusal } from '../../net/request';
import { dispatch, state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { Inputs } from '../Inputs';
import { Progress } from '../Progress';
import { PushButton } from '../PushButton';
import { useConnections } from '../useConnections';
import { DepartmentSelectorModal } from './DepartmentSelectorModal';
import type { ShownDepartment } from './departmentTree';
import { PickerFrame, PickerHeader } from './PickerFrame';
import { ResourceOptions } from './ResourceOptions';
import { SelectUser } from './SelectUser';
import { usePresence } from './usePresence';

/** The department that is shown, and whom its last answer named. They are asked for before anybody opens the picker. */
const usePeople = (defaultDept: string, visible: boolean, chatOnly: boolean) => {
  const { t } = useTranslation();
  const [dept, setDept] = useState(defaultDept);
  const [members, setMembers] = useState<ReadonlySet<string>>();
  const [loading, setLoading] = useState(true);
  const [isRefused, setRefused] = useState(false);
  // Numbers the requests: 0 means that none has been made yet. Unmounting sets it to -1, which no
  // pending turn equals, so a late answer is dropped.
  const newest = useRef(0);
  // After its await, `load` still sees the `visible` of an older render, so it reads this ref
  // instead.
  const isSeen = useRef(visible);

  const load = async (wanted: string) => {
    const turn = ++newest.current;
    const { depts, affiliations } = state();
    // The default department, or one whose record and affiliations are in the store, is switched
    // to at once, and clearing `members` puts the progress in place of the list. For any other the
    // old list stays until the answer arrives, and also if the request fails.
    if (wanted === defaultDept || (wanted in depts && wanted in affiliations)) {
      setDept(wanted);
      setMembers(undefined);
    }
    setLoading(true);
    // A failure turns into `undefined` here, which the check of `found` relies on. An empty array
    // is truthy, so a department without people counts as answered.
    const found = await dispatch(fetchPeople(wanted, chatOnly)).catch((error) => void setRefused(isRefusal(error)));
    // An earlier choice may be answered later.
    if (turn !== newest.current) return;
    setLoading(false);
    if (!found) {
      // Nobody has asked for a picker that is hidden.
      if (isSeen.current) flashMessage(t('common:err:sorrySomethingWrong'));
      return;
    }
    setMembers(new Set(found));
    setDept(wanted);
  };
  const start = useEffectEvent(() => {
    isSeen.current = visible;
    const isFirst = newest.current === 0;
    // The first request goes out even while the picker is hidden. Later ones need a visible picker
    // with no people and nothing pending, so opening it again or a change of connection repeats a
    // failed attempt but not a successful one.
    if (isFirst || (visible && !members && !loading)) void load(dept);
  });
  // Whom nobody could name without a connection.
  const connections = useConnections();
  useEffect(() => start(), [visible, connections]);
  useEffect(
    () => () => {
      newest.current = -1;
    },
    [],
  );
  return { dept, members, loading, isRefused, load };
};

type Properties = {
  /** "users" of a department, or the "resources" of the active set that are on the map. */
  options: string;
  visible: boolean;
  label: string;
  selected?: string;
  /** Other departments can be chosen, too. */
  multidept?: boolean;
  permissions?: DepartmentRights;
  /** Gets the JID of a user, or the full one of a device. */
  onSelect: (jid: string) => void;
  onRequestClose: () => void;
};

const Content = ({ people, ...properties }: Properties & { people: ReturnType<typeof usePeople> }) => {
  const { options, label, selected, multidept, permissions, onSelect, onRequestClose } = properties;
  const { t } = useTranslation();
  const { dept, members, loading, isRefused, load } = people;
  // `undefined` hides the search field, while an empty string shows it with nothing typed. Hiding
  // it drops the text.
  const [search, setSearch] = useState<string>();
  const [choosingDept, setChoosingDept] = useState(false);
  const theme = useSelect((current) => current.theme);
  const record = useSelect((current) => current.depts[dept]);
  const mayLeaveDept = useSelect((current) => !!deptPermissions(current).linkedMember?.includes('auth.chat_user'));
  const home = useSelect((current) => current.defaultDept);
  const linked = useSelect((current) => current.depts[home]?.linkedDepts);

  // `deepFilter` filters the children before their parent, so a child that is still in
  // `node.children` can be picked or leads to one that can.
  const filterFn = useMemo(
    () => (node: ShownDepartment) => {
      if (node.jid === home || linked?.[node.jid]) return true;
      // It is there only for those below it.
      node.visible = false;
      return node.children.length > 0;
    },
    [home, linked],
  );
  const choose = (jid: string) => {
    onSelect(jid);
    onRequestClose();
  };
  const chooseDept = (jid: string) => {
    setChoosingDept(false);
    void load(jid);
  };

  return (
    <>
      <PickerHeader
        title={label}
        searching={search !== undefined}
        onSearch={() => setSearch(search === undefined ? '' : undefined)}
        onClose={onRequestClose}
      />
      {search !== undefined && <Inputs.Default autoFocus label={t('common:actions:searchUser')} value={search} onChange={setSearch} />}
      {multidept && mayLeaveDept && (
        <PushButton
          theme={theme}
          label={t('mobile:dept')}
          text={record && getDisplayName(record)}
          onPress={() => setChoosingDept(true)}
          style={styles.dept}
        />
      )}
      {options !== 'users' && <ResourceOptions search={search ?? ''} onPress={choose} />}
      {options === 'users' && !members && <Progress failed={!loading} broken={!loading && isRefused} onRetry={() => void load(dept)} />}
      {options === 'users' && members && (
        <SelectUser source={dept} members={members} selected={selected} search={search ?? ''} onPress={({ jid }) => choose(jid)} />
      )}
      <DepartmentSelectorModal
        visible={choosingDept}
        selected={dept}
        permissions={permissions}
        filterFn={filterFn}
        onSelect={chooseDept}
        onRequestClose={() => setChoosingDept(false)}
      />
    </>
  );
};

const Picker = ({ defaultDept, ...properties }: Properties & { defaultDept: string }) => {
  const { visible, label, permissions, onRequestClose } = properties;
  const people = usePeople(defaultDept, visible, !!permissions?.direct_chat);
  // While the picker is hidden this passes `false`, which leaves no set to subscribe to and ends a
  // running subscription.
  usePresence('userpicker', visible && people.dept);
  return (
    <PickerFrame visible={visible} title={label} onRequestClose={onRequestClose}>
      <Content {...properties} people={people} />
    </PickerFrame>
  );
};

/** Asks for one person, or for one device. Its owner hides it. */
export const UserPickerModal = (properties: Properties) => {
  const defaultDept = useSelect((current) => current.defaultDept);
  // A new default department mounts a new picker. Without the key, `useState(defaultDept)` would
  // keep the old department and its people.
  return <Picker key={defaultDept} defaultDept={defaultDept} {...properties} />;
};

const styles = StyleSheet.create({ dept: { margin: 8 } });
