import { ROUTES } from '../data/view/route';
import { neededBySession } from '../session/load';
import { registerScreen, screenOf } from '../ui/screens';
import { Login } from './Login';
import { Servers } from './Servers';

registerScreen(ROUTES.login, async () => Login);
registerScreen(ROUTES.servers, async () => Servers);
registerScreen(ROUTES.loginSettings, async () => (await import('./LoginSettings')).LoginSettings);
registerScreen(ROUTES.permissions, async () => (await import('./PermissionWizard')).PermissionWizard);
registerScreen(ROUTES.loggingIn, async () => (await import('./LoggingIn')).LoggingIn);

// Every log-in leads over these two. If each came only when it is shown, an empty page would flash up before it.
neededBySession(async () => {
  const come = await Promise.all([ROUTES.permissions, ROUTES.loggingIn].map((route) => screenOf(route)!.fetch()));
  return !come.includes(false);
});
