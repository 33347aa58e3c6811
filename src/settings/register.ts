import { registerModal } from '../ui/modals';
import { Confirmation } from './Confirmation';
import { MyPermissionsModal } from './MyPermissionsModal';

registerModal('Confirmation', Confirmation);
registerModal('MyPermissionModal', MyPermissionsModal);
