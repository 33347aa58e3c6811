import { i18n } from '../../i18n';
import { MapToolIcons } from '../../icons/mapTools';
import { toggleLabelSettings } from './labels';
import type { ToolbarModule } from './modules';

/** What the options button of an image offers. */
export const imageOptions: ToolbarModule = {
  options: {
    whiteboard: (toolbar) => [
      { text: i18n.t('wb:zoomToFit'), onSelect: () => (toolbar.call('zoomToFit'), true) },
      { text: i18n.t('mobile:zoomToOriginal'), onSelect: () => (toolbar.call('zoomToOriginal'), true) },
      // The next list takes the place of this one.
      { text: i18n.t('wb:toggleLabels'), icon: MapToolIcons.showLabelsAlt(), onSelect: () => (toggleLabelSettings(toolbar), false) },
    ],
  },
};
