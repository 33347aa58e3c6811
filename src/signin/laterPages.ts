import { onDemand } from '../ui/onDemand';
import { PageOnItsWay } from '../ui/OnItsWay';

// Pages that open from others. The first page comes without them.
export const QrScannerScreen = onDemand(async () => (await import('./QrScannerScreen')).QrScannerScreen, PageOnItsWay);
export const ResetPassword = onDemand(async () => (await import('./ResetPassword')).ResetPassword, PageOnItsWay);
export const ConnectionTest = onDemand(async () => (await import('../ui/connectionTest/ConnectionTest')).ConnectionTest, PageOnItsWay);
