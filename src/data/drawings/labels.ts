import { FeatureType } from './kinds';
import { LayerConfig } from './layers';
import type { LabelSettings } from './pageContract';

/** Icons are counted for themselves, all other drawings together. */
export const labelCategory = (type = '') => (type !== FeatureType.ICON && LayerConfig.ANNOTATION_TYPES.has(type) ? 'annotation' : type);

export const isLabelHidden = (settings: LabelSettings, id: string, type?: string) => {
  const { hidden = false, individual = [] } = settings[labelCategory(type)] ?? {};
  return hidden !== individual.includes(id);
};
