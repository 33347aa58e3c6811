/*
 * Runs two windows: one that downloads a part of the map, and one that lists what is kept. The
 * page does the work: `toolbar.call` sends it a request, and its answers come back through
 * `events` into `offlineView` and `offlineMaps` of the toolbar state, from which the windows are
 * drawn. A window has to be opened before the page is asked, since an answer about a new view is
 * dropped while its window is not open.
 */
import groupBy from 'lodash/groupBy';
import { flashMessage } from '../../core/flashMessage';
import { OfflineViewState, type OfflineViewInfo, type Storage, type ZoomTileCounts } from '../../data/drawings/pageContract';
import { i18n } from '../../i18n';
import { state } from '../../store/access';
import { featureModals } from '../../ui/modalRegistry';
import { mapLayers, mapView } from '../view';
import type { OfflineSection, OfflineViewData } from '../../data/drawings/offlineViews';
import type { ToolbarModule } from './modules';
import { useToolbarState, type Toolbar } from './toolbar';

const { CreateOfflineView, OfflineMaps } = featureModals;

/**
 * Undefined means that the page has not answered yet; an empty list of maps means that nothing is
 * kept.
 */
export type OfflineState = {
  /** The part of the map that is being kept. */
  offlineView?: OfflineViewData;
  /** What is kept already. */
  offlineMaps?: readonly OfflineSection[];
};

export const createOfflineView = (toolbar: Toolbar) => {
  // The page has nothing to count then.
  if (!mapView(state()).layer) return flashMessage(i18n.t('wb:download:unavailable'));
  // The old view is cleared first, so the window does not show the last one while the page counts.
  toolbar.set({ window: 'createOfflineView', offlineView: undefined });
  toolbar.call('createOfflineView');
};

export const showOfflineMaps = (toolbar: Toolbar) => {
  toolbar.set({ window: 'offlineMaps', offlineMaps: undefined });
  toolbar.call('getOfflineViews');
};

/**
 * Undefined for a layer that the map no longer offers; the list of kept maps then falls back to a
 * text for unknown.
 */
const nameOf = (id: string) => mapLayers(state()).find((layer) => layer.id === id)?.name;

const ENDINGS: Record<number, string | undefined> = {
  [OfflineViewState.DOWNLOADED]: 'common:labels:downloaded',
  [OfflineViewState.CANCELLED]: 'common:labels:cancelled',
};

/** Only what is on its way in the open window is shown there. */
const update = (toolbar: Toolbar, news: Partial<OfflineViewData>) => {
  // Without a view there is nothing to merge into, so progress that arrives after closing is
  // dropped and does not bring a view back.
  const { window, offlineView } = toolbar.state();
  if (window === 'createOfflineView' && offlineView) toolbar.set({ offlineView: { ...offlineView, ...news } });
};

const events: ToolbarModule['events'] = {
  offlineViewCreated: (toolbar, ...[layerId, projection, extent, zoomTileCounts, storage]) => {
    if (toolbar.state().window !== 'createOfflineView') return;
    toolbar.set({ offlineView: { layerId, layerName: nameOf(layerId), projection, extent, zoomTileCounts, storage } });
  },
  offlineViewDownloadProgress: (toolbar, download: Partial<OfflineViewData>, storage: Storage) => update(toolbar, { ...download, storage }),
  offlineViewDownloadCompleted: (toolbar, _, name: string, ending: number) => {
    // One that has been cancelled and left may end while the next is being chosen.
    if (toolbar.state().offlineView?.name === name) update(toolbar, { state: ending });
    // This message appears whether or not the window is still open. An ending that `ENDINGS` does
    // not list is told as an error.
    flashMessage(i18n.t('common:msg:offlineMapUpdate', { name, adjective: i18n.t(ENDINGS[ending] ?? 'common:labels:error') }));
  },
  offlineViews: (toolbar, views: OfflineViewInfo[] = []) => {
    // Views of the layers a, b and a become two sections: a with two views, b with one.
    const sections = Object.entries(groupBy(views, ({ layerId }) => layerId));
    toolbar.set({ offlineMaps: sections.map(([id, data]) => ({ id, name: nameOf(id) ?? i18n.t('common:labels:unknown'), data })) });
  },
};

const OfflineWindows = ({ toolbar }: { toolbar: Toolbar }) => {
  const { window, offlineView, offlineMaps } = useToolbarState(toolbar);
  const close = () => toolbar.set({ window: undefined, offlineView: undefined, offlineMaps: undefined });
  const start = (name: string, zoomTileCounts: ZoomTileCounts) => {
    // The name goes to the page and into the state, because the completed event finds its download
    // by that name.
    toolbar.call('downloadOfflineView', { name, zoomTileCounts });
    update(toolbar, { name, zoomTileCounts });
  };
  const remove = (layerId: string, id: string) => {
    toolbar.call('deleteOfflineView', { id });
    // The list is changed at once, without waiting for the page; sections of other layers stay the
    // same objects.
    const without = (section: OfflineSection) => ({ ...section, data: section.data.filter((view) => view.id !== id) });
    toolbar.set({ offlineMaps: offlineMaps?.map((section) => (section.id === layerId ? without(section) : section)) });
  };
  const removeAll = () => {
    toolbar.call('deleteOfflineViews');
    toolbar.set({ offlineMaps: [] });
  };
  return (
    <>
      {window === 'createOfflineView' && (
        <CreateOfflineView
          visible
          data={offlineView}
          onStartDownload={start}
          onCancelDownload={() => toolbar.call('cancelDownloadOfflineView')}
          onRequestClose={close}
        />
      )}
      {window === 'offlineMaps' && (
        <OfflineMaps visible data={offlineMaps} onDelete={remove} onDeleteAll={removeAll} onRequestClose={close} />
      )}
    </>
  );
};

export const offline: ToolbarModule = { events, Windows: OfflineWindows };
