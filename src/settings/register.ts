import { registerModal } from '../ui/modalRegistry';

registerModal('Confirmation', async () => (await import('./Confirmation')).Confirmation);
registerModal('MyPermissionModal', async () => (await import('./MyPermissionsModal')).MyPermissionsModal);
