import { ROUTES } from '../data/view/route';
import { registerScreen } from '../ui/screens';
import { Login } from './Login';
import { Servers } from './Servers';

registerScreen(ROUTES.login, async () => Login);
registerScreen(ROUTES.servers, async () => Servers);
registerScreen(ROUTES.loginSettings, async () => (await import('./LoginSettings')).LoginSettings);
registerScreen(ROUTES.permissions, async () => (await import('./PermissionWizard')).PermissionWizard);
registerScreen(ROUTES.loggingIn, async () => (await import('./LoggingIn')).LoggingIn);
