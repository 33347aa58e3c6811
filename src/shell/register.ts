/*
 * Registers the screens and overlays of this folder as a side effect of being imported. The
 * loaders import their components dynamically, so registering them does not yet load those
 * modules.
 */
import { ROUTES } from '../data/view/route';
import { StripOnItsWay } from '../ui/OnItsWay';
import { registerOverlay, registerScreen } from '../ui/screens';

registerScreen(ROUTES.command, async () => (await import('./Command')).Command);
registerScreen(ROUTES.logout, async () => (await import('./Logout')).Logout);

registerOverlay('StatusBar', async () => (await import('./StatusBar')).StatusBar, StripOnItsWay);
registerOverlay('ControlCenter', async () => (await import('./ControlCenter')).CombinedControlAndNotificationCenter);
registerOverlay('EmergencyAlert', async () => (await import('./EmergencyAlert')).EmergencyAlert);
registerOverlay('LoneWorkerAlert', async () => (await import('./LoneWorkerAlert')).LoneWorkerAlert);
// The overlay's name is `FloatButton`, but what it loads is the push-to-talk button built on the
// component of that name.
registerOverlay('FloatButton', async () => (await import('./TalkButton')).TalkButton);
registerOverlay('OpenElsewhere', async () => (await import('./OpenElsewhere')).OpenElsewhere);
