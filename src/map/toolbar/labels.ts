/*
 * Keeps which labels of a whiteboard view are hidden, by category: a `hidden` flag for the whole
 * kind and a list of `individual` ids. Toggling one feature and closing the dialog for whole kinds
 * both build new settings and end in the same save, which tells the page first and then the store.
 */
import { updateWhiteboardView } from '../../data/drawings/actions';
import { isLabelHidden, labelCategory } from '../../data/drawings/labels';
import type { LabelSettings, SelectedFeature } from '../../data/drawings/pageContract';
import type { ModalOption } from '../../data/view/modalMetadata';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { ERROR, QM_LIGHT_GREEN } from '../../core/colors';
import { CommonIcons } from '../../icons/common';
import { dispatch, state } from '../../store/access';
import type { Toolbar } from './toolbar';

const ICONS = 'icon';
const DRAWINGS = 'annotation';

const settingsOf = (toolbar: Toolbar, { whiteboardViews } = state()): LabelSettings =>
  whiteboardViews[toolbar.host().view]?.labelSettings ?? {};

/** Whether the label of this one is hidden. */
export const hidesLabel = (toolbar: Toolbar, { id, properties }: SelectedFeature, now = state()) =>
  isLabelHidden(settingsOf(toolbar, now), id, properties.type);

export const saveToggledLabels = (toolbar: Toolbar, labelSettings: LabelSettings) => {
  toolbar.call('setLabelSettings', JSON.stringify(labelSettings));
  dispatch(updateWhiteboardView(toolbar.host().view, { labelSettings }));
};

export const handleToggleLabel = (toolbar: Toolbar, feature: SelectedFeature) => {
  const settings = settingsOf(toolbar);
  const category = labelCategory(feature.properties.type);
  const { hidden = false, individual = [] } = settings[category] ?? {};
  // The lengths tell whether the id was listed. With `[a, b]`, pressing b leaves `[a]`, which is
  // shorter and is kept; pressing c drops nothing, so the result is `[a, b, c]`.
  const others = individual.filter((id) => id !== feature.id);
  const toggled = others.length < individual.length ? others : [...individual, feature.id];
  saveToggledLabels(toolbar, { ...settings, [category]: { hidden, individual: toggled } });
};

const ROWS = [
  { text: 'common:labels:icons', category: ICONS, icon: CommonIcons.starIcon(ERROR) },
  { text: 'wb:annotations', category: DRAWINGS, icon: CommonIcons.pencil(QM_LIGHT_GREEN) },
];

/** Shows or hides the labels of a whole kind; its close button is what counts. */
export const toggleLabelSettings = (toolbar: Toolbar) => {
  const edited = { ...settingsOf(toolbar) };
  // Without the capability only the first row is offered, so the icons must stay at the head of
  // `ROWS`.
  const rows = state().capabilities.Whiteboards?.Labels === true ? ROWS : ROWS.slice(0, 1);
  const options = rows.map(({ text, category, icon }): ModalOption => ({
    text: i18n.t(text),
    value: category,
    icon,
    multiLayerSelect: true,
    selected: !edited[category]?.hidden,
    // The entry is replaced, not altered, because `edited` is a shallow copy and its entries still
    // belong to the store. Each press reads the flag anew, so a second one flips it back, but the
    // individual ids of that kind stay emptied.
    onSelect: () => void (edited[category] = { hidden: !edited[category]?.hidden, individual: [] }),
  }));
  const handleRequestClose = () => saveToggledLabels(toolbar, edited);
  dispatch(showModal({ type: 'select', label: i18n.t('wb:toggleLabels'), batchOnSelect: true, options, handleRequestClose }));
};
