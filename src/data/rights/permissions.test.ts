import { AppStore } from '../../root/store';
import { setSettings } from '../account/actions';
import { buildPermissions } from './build';
import { setMyRoles, setRoleDefinitions } from './roles';

const { dispatch, getState } = AppStore;
const [ME, TEAM, FIRE, DEPT] = ['me@h', 'g1@group.h', 'i1@incident.h', 'd1@agency.h'];

const DEFINITIONS = {
  user_roles: [{ name: 'qm-user-default-self', share_permissions: ['objects.view_container'] }],
  group_roles: [
    { name: 'looks', affiliation: 'member', share_permissions: ['objects.view_container'] },
    {
      name: 'writes',
      affiliation: 'member',
      share_permissions: ['objects.change_container'],
      obj_shr_with_ed_permissions: ['objects.view_object'],
    },
    { name: 'leads', affiliation: 'manager', group_permissions: ['groups.manage_group', 'groups.send_sms'] },
  ],
  incident_roles: [{ name: 'commands', affiliation: 'manager', incident_permissions: ['incidents.manage_incident'] }],
};
const roles = (mine: Record<string, Record<string, string[]>>) => {
  // Both must be in the store before buildPermissions reads them; on their own they leave the
  // permissions as they were.
  dispatch(setRoleDefinitions(DEFINITIONS));
  dispatch(setMyRoles(mine));
  dispatch(buildPermissions());
};
const change = (jid: string, myAffiliation: string) => dispatch({ type: 'UPDATE_MY_AFFILIATION', jid, myAffiliation });
const granted = (jid: string) =>
  Object.entries(getState().permissions[jid] ?? {}).flatMap(([kind, texts]) =>
    Object.keys(texts).map((text) => `${kind} ${text.split('.')[1]}`),
  );

/**
 * The kind is the key cut before "_perm" and put in camel case, so obj_shr_with_ed_permissions
 * becomes objShrWithEd.
 */
const AS_MEMBER = ['share view_container', 'share change_container', 'objShrWithEd view_object'];

test('several roles add up, text messages need their service, and everybody has forms', () => {
  // A single role without a definition gives no permission set at all, so "lost" gets no entry.
  roles({ user: { [ME]: ['qm-user-default-self'] }, group: { [TEAM]: ['looks', 'writes'], other: ['leads'], lost: ['unknown'] } });
  expect(granted(TEAM)).toEqual(AS_MEMBER);
  expect(granted('other')).toEqual(['group manage_group']);
  expect(getState().permissions).not.toHaveProperty('lost');
  // Texts ending in ".send_sms" are filtered while building, so the setting shows only after
  // another build.
  dispatch(setSettings({ use_twilio: true }));
  dispatch(buildPermissions());
  expect(granted('other')).toEqual(['group manage_group', 'group send_sms']);
  expect(granted(ME)).toEqual(['share view_container', 'share create_form']);
  // create_form is added to a copy of the role, so the definition in the store must not have it.
  expect(getState().roleDefinitions.user['qm-user-default-self'].share_permissions).toEqual(['objects.view_container']);
});

test('a changed affiliation brings its roles; one without a role makes no set mine', () => {
  roles({ group: { [TEAM]: ['leads'] }, department: { [DEPT]: ['looks'] } });
  change(TEAM, 'member');
  change(FIRE, 'manager');
  // This is neither a group nor an incident, so the department keeps what the build gave it.
  change(DEPT, 'manager');
  expect([granted(TEAM), granted(FIRE), granted(DEPT)]).toEqual([AS_MEMBER, ['incident manage_incident'], ['share view_container']]);
  expect(getState().roles).toMatchObject({ group: { [TEAM]: ['looks', 'writes'] }, incident: { [FIRE]: ['commands'] } });
  // No role is defined for "invited", so the lookup finds nothing and the entry goes.
  change(TEAM, 'invited');
  change(FIRE, 'none');
  expect(Object.keys(getState().permissions)).not.toEqual(expect.arrayContaining([TEAM]));
  expect(Object.keys(getState().permissions)).not.toEqual(expect.arrayContaining([FIRE]));
});
