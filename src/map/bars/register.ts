/*
 * Registers the "Metadata" modal with a loader that imports its component when called.
 */
import { registerModal } from '../../ui/modalRegistry';

registerModal('Metadata', async () => (await import('./Metadata')).Metadata);
