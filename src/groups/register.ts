import { ROUTES } from '../data/view/route';
import { registerOverlay, registerScreen } from '../ui/screens';
import { GroupsTab } from './GroupsTab';
import { LifecyclePendingActions } from './LifecyclePanel';
import './placeholders';

registerScreen(ROUTES.groups, GroupsTab);
registerOverlay('LifecyclePendingActions', LifecyclePendingActions);
