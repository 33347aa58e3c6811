import { ROUTES } from '../data/view/route';
import { registerOverlay, registerScreen } from '../ui/screens';
import { EmergencyAlert } from './EmergencyAlert';
import { FloatButton } from './FloatButton';
import { LoadingScreen } from './LoadingScreen';
import { LoneWorkerAlert } from './LoneWorkerAlert';
import { OpenElsewhere } from './OpenElsewhere';
import './placeholders';
import { StatusBar } from './StatusBar';

registerScreen(ROUTES.command, async () => (await import('./Command')).Command);
registerScreen(ROUTES.logout, async () => (await import('./Logout')).Logout);

registerOverlay('LoadingScreen', async () => LoadingScreen);
registerOverlay('StatusBar', async () => StatusBar);
registerOverlay('ControlCenter', async () => (await import('./ControlCenter')).CombinedControlAndNotificationCenter);
// An alert whose file did not come would be no alert.
registerOverlay('EmergencyAlert', async () => EmergencyAlert);
registerOverlay('LoneWorkerAlert', async () => LoneWorkerAlert);
registerOverlay('OpenElsewhere', async () => OpenElsewhere);
registerOverlay('FloatButton', async () => FloatButton);
