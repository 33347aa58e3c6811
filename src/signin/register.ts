import { registerScreen } from '../ui/screens';
import { LoggingIn } from './LoggingIn';
import { Login } from './Login';
import { LoginSettings } from './LoginSettings';
import { PermissionWizard } from './PermissionWizard';
import { Servers } from './Servers';

registerScreen('/servers', Servers);
registerScreen('/login', Login);
registerScreen('/advLoginSettings', LoginSettings);
registerScreen('/permission-wizard', PermissionWizard);
registerScreen('/loggingIn', LoggingIn);
