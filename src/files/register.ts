/*
 * Ties routes and modal names to loaders for the file screens, windows and overlay; the import
 * inside the functions puts off loading a module until its loader is called.
 */
import { ROUTES } from '../data/view/route';
import { registerModal } from '../ui/modalRegistry';
import { registerOverlay, registerScreen } from '../ui/screens';

registerScreen(ROUTES.files, async () => (await import('./FileManager')).FilesTab);
registerScreen(ROUTES.archive, async () => (await import('./FileManager')).ArchiveTab);
registerModal('FilePicker', async () => (await import('./FilePicker')).FilePicker);
registerModal('FileViewer', async () => (await import('./FileViewer')).FileViewer);
registerOverlay('FileSystemActionController', async () => (await import('./FileSystemAction')).FileSystemAction);
