import { registerModal } from '../../ui/modalRegistry';
import { fetchPage } from '../pages';

registerModal('CoordinateModal', async () => {
  await fetchPage('map');
  return (await import('./CoordinateModal')).CoordinateModal;
});
