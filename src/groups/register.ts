import { ROUTES } from '../app/route';
import { registerOverlay, registerScreen } from '../app/screens';
import { GroupsTab } from './GroupsTab';
import { LifecyclePendingActions } from './LifecyclePanel';
import './placeholders';

registerScreen(ROUTES.groups, GroupsTab);
registerOverlay('LifecyclePendingActions', LifecyclePendingActions);
