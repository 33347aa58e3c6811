/*
 * Registers the chat screen under its route, with a loader that imports it on demand.
 */
import { ROUTES } from '../data/view/route';
import { registerScreen } from '../ui/screens';

registerScreen(ROUTES.chat, async () => (await import('./Chat')).Chat);
