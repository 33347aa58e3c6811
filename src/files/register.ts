import { registerOverlay } from '../ui/screens';

registerOverlay('FileSystemActionController', async () => (await import('./FileSystemAction')).FileSystemAction);
