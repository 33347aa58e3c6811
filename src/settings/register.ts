import { registerModal } from '../ui/modals';

registerModal('Confirmation', async () => (await import('./Confirmation')).Confirmation);
registerModal('MyPermissionModal', async () => (await import('./MyPermissionsModal')).MyPermissionsModal);
