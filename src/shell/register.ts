import { ROUTES } from '../data/view/route';
import { registerOverlay, registerScreen } from '../ui/screens';
import { Command } from './Command';
import { CombinedControlAndNotificationCenter } from './ControlCenter';
import { EmergencyAlert } from './EmergencyAlert';
import { FloatButton } from './FloatButton';
import { LoadingScreen } from './LoadingScreen';
import { Logout } from './Logout';
import { LoneWorkerAlert } from './LoneWorkerAlert';
import './placeholders';
import { StatusBar } from './StatusBar';

registerScreen(ROUTES.command, Command);
registerScreen(ROUTES.logout, Logout);

registerOverlay('LoadingScreen', LoadingScreen);
registerOverlay('StatusBar', StatusBar);
registerOverlay('ControlCenter', CombinedControlAndNotificationCenter);
registerOverlay('EmergencyAlert', EmergencyAlert);
registerOverlay('LoneWorkerAlert', LoneWorkerAlert);
registerOverlay('FloatButton', FloatButton);
