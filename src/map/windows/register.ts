/*
 * Registers the map's windows by name, each with a loader that imports its module only when it is
 * called. Importing this module is enough to make the names known, without pulling in the windows
 * themselves.
 */
import { registerModal } from '../../ui/modalRegistry';
import { fetchPage } from '../pages';

registerModal('CoordinateModal', async () => {
  // The page comes first: if fetching it fails, the loader fails too and the window is not
  // imported.
  await fetchPage('map');
  return (await import('./CoordinateModal')).CoordinateModal;
});
registerModal('CreateOfflineView', async () => (await import('./CreateOfflineView')).CreateOfflineView);
registerModal('FeatureLayerInfo', async () => (await import('./FeatureLayerInfo')).FeatureLayerInfo);
registerModal('FeatureLayerObjects', async () => (await import('./FeatureLayerObjects')).FeatureLayerObjects);
registerModal('GroupOverlayOption', async () => (await import('./GroupOverlayOption')).GroupOverlayOption);
registerModal('GroupOverlaysModal', async () => (await import('./GroupOverlaysModal')).GroupOverlaysModal);
registerModal('OfflineMaps', async () => (await import('./OfflineMaps')).OfflineMaps);
registerModal('RemoteFeatureLayers', async () => (await import('./RemoteFeatureLayers')).RemoteFeatureLayers);
registerModal('UserTrackingModal', async () => (await import('./UserTrackingModal')).UserTrackingModal);
