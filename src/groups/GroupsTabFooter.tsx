/*
 * Draws the footer of the groups tab and holds what its buttons do. The rights to create are
 * selected from the store, so the create button comes, goes and changes with them. The handlers
 * stand outside the component and read state() when pressed, so they act on the group and
 * department of that moment. A choice among several actions is shown as a select modal, whose
 * entries carry their own handlers.
 */
import { useTranslation } from 'react-i18next';
import { QM_LIGHT_GREEN } from '../core/colors';
import { holds } from '../data/rights/mayDo';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { FooterItem } from '../ui/FooterItem';
import { TabFooter } from '../ui/TabFooter';
import { showJoinDialog } from './joining';
import { action, go } from '../data/view/menu';

/**
 * The handlers run outside of rendering, where no hook may be called, so they take t from the
 * instance; the component has its own t from the hook.
 */
const { t } = i18n;

/**
 * The keys are more than names: create passes them on in the route and mayCreate builds the name
 * of a right from them, so renaming one changes both.
 */
const KINDS = {
  group: { icon: CommonIcons.createGroupAltIcon, noun: 'common:nouns:group' },
  incident: { icon: CommonIcons.createIncidentIcon, noun: 'common:nouns:incident' },
};
type Kind = keyof typeof KINDS;

/**
 * Gives a handler and does not navigate by itself, so create(kind) can stand where onPress expects
 * a function.
 */
const create = (kind: Kind) => go(routeTo(ROUTES.createGroup, [kind]));

/** The roster of my department belongs to my own workspace. */
const showRoster = () => {
  const { activeGroups, me, defaultDept } = state();
  // With me as the active entry the route gets defaultDept, with a group g it gets g itself.
  dispatch(setRoute(routeTo(ROUTES.roster, [activeGroups[0] === me ? defaultDept : activeGroups[0]])));
};

const chooseKind = () => {
  const options = (['group', 'incident'] as const).map((kind) => action(t(KINDS[kind].noun), KINDS[kind].icon(), create(kind)));
  dispatch(showModal({ type: 'select', label: t('mobile:createNew'), options }));
};

const showOptions = () => {
  const { roles, defaultDept } = state();
  // Undefined when no roles are known for the department. The first place in options then holds a
  // falsy value instead of an entry.
  const joins = roles.department?.[defaultDept]?.includes('qm-group-admin');
  const openJoinDialog = () => {
    void dispatch(showJoinDialog());
    return false;
  };
  const options = [
    joins && action(t('groupManager:joinGroupIncident'), CommonIcons.joinGroupIcon(QM_LIGHT_GREEN), openJoinDialog),
    action(t('mobile:settings'), CommonIcons.cogIcon(QM_LIGHT_GREEN), go(ROUTES.settings)),
    action(t('common:actions:logOut'), CommonIcons.logout(QM_LIGHT_GREEN), go(ROUTES.logout)),
  ];
  dispatch(showModal({ type: 'select', label: t('common:labels:options'), options }));
};

export const GroupsTabFooter = () => {
  const { t } = useTranslation();
  // Makes a selector for one kind: 'group' asks for the right agency.create_group in the default
  // department.
  const mayCreate = (kind: Kind) => (state: Parameters<typeof holds>[0]) =>
    holds(state, state.defaultDept, 'dept', `agency.create_${kind}`);
  const group = useSelect(mayCreate('group'));
  const incident = useSelect(mayCreate('incident'));
  // Counts when exactly one right is held. With both, the button opens chooseKind; with neither,
  // it is not drawn.
  const kind = group ? 'group' : 'incident';

  return (
    <TabFooter>
      <FooterItem label={t('common:labels:roster')} svgFunction={CommonIcons.peopleIcon} onPress={showRoster} />
      {(group || incident) && (
        <FooterItem
          label={t('common:actions:create')}
          svgFunction={group && incident ? TabIcons.newIcon : KINDS[kind].icon}
          onPress={group && incident ? chooseKind : create(kind)}
        />
      )}
      <FooterItem label={t('common:labels:options')} svgFunction={TabIcons.menuBarsIcon} onPress={showOptions} />
    </TabFooter>
  );
};
