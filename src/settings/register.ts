/*
 * Ties the settings screen and the names of its modals to loaders, so that a module is imported
 * only once its loader runs. Importing this module is what registers them, as it exports nothing.
 */
import { ROUTES } from '../data/view/route';
import { registerModal } from '../ui/modalRegistry';
import { registerScreen } from '../ui/screens';

registerScreen(ROUTES.settings, async () => (await import('./SettingsTab')).SettingsTab);

registerModal('ActiveDepartment', async () => (await import('./ActiveDepartment')).ActiveDepartment);
registerModal('Confirmation', async () => (await import('./Confirmation')).Confirmation);
registerModal('EditAliasModal', async () => (await import('./editModals')).EditAliasModal);
registerModal('EditNotesModal', async () => (await import('./editModals')).EditNotesModal);
// The registered name lacks the "s" of the component's name, so a search for one does not find the
// other.
registerModal('MyPermissionModal', async () => (await import('./MyPermissionsModal')).MyPermissionsModal);
registerModal('SetTrackingModal', async () => (await import('./SetTrackingModal')).SetTrackingModal);
registerModal('StatusModal', async () => (await import('./SetStatusModal')).SetStatusModal);
registerModal('TextInputModal', async () => (await import('./TextInputModal')).TextInputModal);
