/*
 * Registers two screens by route and two modals by name, each with a function that imports its
 * module only when it is called, so loading this code does not load them.
 */
import { ROUTES } from '../data/view/route';
import { registerModal } from '../ui/modalRegistry';
import { registerScreen } from '../ui/screens';

registerScreen(ROUTES.createGroup, async () => (await import('./CreateGroup')).CreateGroup);
registerScreen(ROUTES.editRoster, async () => (await import('./EditRoster')).EditRoster);
registerModal('DepartmentSelectorModal', async () => (await import('../ui/members/DepartmentSelectorModal')).DepartmentSelectorModal);
registerModal('UserPickerModal', async () => (await import('../ui/members/UserPickerModal')).UserPickerModal);
