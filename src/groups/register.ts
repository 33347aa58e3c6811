/*
 * Ties the tab and the overlay to loaders that import their module when called.
 */
import { ROUTES } from '../data/view/route';
import { registerOverlay, registerScreen } from '../ui/screens';

registerScreen(ROUTES.groups, async () => (await import('./GroupsTab')).GroupsTab);
registerOverlay('LifecyclePendingActions', async () => (await import('./LifecyclePanel')).LifecyclePendingActions);
