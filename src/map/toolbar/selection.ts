import { weakMapMemoize } from 'reselect';
import type { AnnotationFeature } from '../../data/drawings/feature';
import { Layer } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { state, type State } from '../../store/access';
import { selectionRights } from './permissions';
import type { Toolbar } from './toolbar';

const overlaid = weakMapMemoize((feature: SelectedFeature, stored: AnnotationFeature): SelectedFeature => ({
  ...feature,
  ...stored,
  properties: { ...feature.properties, ...stored.properties },
}));

/**
 * What is selected, as it stands now. The page knows neither notes nor what may not be changed, and somebody else may have locked a
 * drawing since it was tapped.
 */
export const selectionOf = (toolbar: Toolbar, now: State = state()): SelectedFeature[] => {
  const stored = now.whiteboards[toolbar.host().jid]?.features ?? {};
  return toolbar
    .state()
    .selection.map((feature) =>
      feature.layer.type === Layer.Annotation && stored[feature.id] ? overlaid(feature, stored[feature.id]) : feature,
    );
};

export const rightsOf = (toolbar: Toolbar) => selectionRights(state(), toolbar.host(), selectionOf(toolbar));
