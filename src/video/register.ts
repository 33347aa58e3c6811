/*
 * Registers 'Stream' with a loader that imports its module only when called.
 */
import { registerModal } from '../ui/modalRegistry';

registerModal('Stream', async () => (await import('./StreamModal')).StreamModal);
