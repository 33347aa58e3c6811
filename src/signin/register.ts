import { ROUTES } from '../data/view/route';
import { registerScreen } from '../ui/screens';
import { LoggingIn } from './LoggingIn';
import { Login } from './Login';
import { LoginSettings } from './LoginSettings';
import { PermissionWizard } from './PermissionWizard';
import { Servers } from './Servers';

registerScreen(ROUTES.servers, Servers);
registerScreen(ROUTES.login, Login);
registerScreen(ROUTES.loginSettings, LoginSettings);
registerScreen(ROUTES.permissions, PermissionWizard);
registerScreen(ROUTES.loggingIn, LoggingIn);
