import { ROUTES } from '../data/view/route';
import { registerOverlay, registerScreen } from '../ui/screens';
import { registerModal } from '../ui/modalRegistry';

registerScreen(ROUTES.groups, async () => (await import('./GroupsTab')).GroupsTab);
registerOverlay('LifecyclePendingActions', async () => (await import('./LifecyclePanel')).LifecyclePendingActions);
registerModal('CoordinateModal', async () => (await import('./CoordinateModal')).CoordinateModal);
