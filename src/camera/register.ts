// The screens and windows that bring new files into the app.
import { ROUTES } from '../data/view/route';
import { registerModal } from '../ui/modalRegistry';
import { registerScreen } from '../ui/screens';

// Each module is imported when its loader runs, so registering does not load the screens
// themselves.
registerScreen(ROUTES.camera, async () => (await import('./CameraView')).CameraScreen);
registerScreen(ROUTES.uploadFile, async () => (await import('./UploadFile')).UploadScreen);
// The string is the key under which the window is registered; it has to match the one used to open
// it.
registerModal('ExtensionConfirmModal', async () => (await import('./ExtensionConfirmModal')).ExtensionConfirmModal);
registerModal('FileModal', async () => (await import('./FileModal')).FileModal);
registerModal('AudioRecorderModal', async () => (await import('./AudioRecorderModal')).AudioRecorderModal);
registerModal('CameraModal', async () => (await import('./CameraModal')).CameraModal);
