/*
 * Runs for its side effects: each screen and modal is registered with a loader that imports its
 * module only when called, so registering does not load the components themselves.
 */
import { ROUTES } from '../data/view/route';
import { registerModal } from '../ui/modalRegistry';
import { registerScreen } from '../ui/screens';

registerScreen(ROUTES.userProfile, async () => (await import('./UserProfile')).UserProfile);
registerScreen(ROUTES.roster, async () => (await import('./ViewRoster')).ViewRoster);
registerScreen(ROUTES.teamList, async () => (await import('./TeamListScreen')).TeamListScreen);
registerModal('SelectRecipient', async () => (await import('./SelectRecipient')).SelectRecipient);
registerModal('ShareSettings', async () => (await import('./ShareSettings')).ShareSettings);
