import { i18n } from '../../i18n';
import type { CapabilityTree } from '../account/capabilities';
import {
  BOOKMARK,
  FEATURE_LAYER,
  forKinds,
  QM_GMS,
  QM_RAPID_SOS,
  QM_SITREP,
  QM_TEAM_LIST,
  QM_TRANSCRIPT,
  QM_WEBCAM,
  QM_WHITEBOARD,
} from './objectTypes';
import type { ObjectRecord } from './types';

/** The text with everything replaced that means something in a path or an address. */
export const sanitizeFilename = (text: string) =>
  text
    .replace(/[\u0000-\u001F<>:/\\|?*"~!@#$%^&()_+=\][{}';, ]/g, '_')
    // These two are folders.
    .replace(/^\.\.?$/, (dots) => '_'.repeat(dots.length));

/** The special folders have names in every language. */
export const getFileName = (object?: ObjectRecord | null) => {
  if (!object) return '';
  if (object.is_recycle_bin) return i18n.t('common:labels:recycleBin');
  if (object.is_inbox) return i18n.t('common:labels:inbox');
  if (object.is_incident_shared_files) return i18n.t('common:labels:incidentResources');
  return object.name;
};

/** What follows the last dot; all of a text without one. */
export const extractFileExtensionFromUri = (text?: string | null) => text?.split('.').pop() ?? '';

/** The new ending, when somebody has typed another one. */
export const hasEditedFileExtension = (name: string, extension: string) => {
  const [, edited] = /^.+\.([^.]+)$/s.exec(name) ?? [];
  return edited && edited.toLowerCase() !== extension.toLowerCase() ? edited : null;
};

/** Renaming one of these needs no look at the ending: there is no file behind it. */
export const EXTENSION_VALIDATION_SKIP_WHITELIST = forKinds<boolean>({
  [QM_SITREP]: true,
  [QM_GMS]: true,
  [QM_RAPID_SOS]: true,
  [BOOKMARK]: true,
  [QM_TEAM_LIST]: true,
  [QM_TRANSCRIPT]: true,
  [QM_WHITEBOARD]: false,
  [QM_WEBCAM]: false,
  [FEATURE_LAYER]: false,
});

const LAYER_FILES = ['.kmz', '.kml', '.gpx', '.csv', '.xls', '.xlsx', '.zip'];

/** The endings of the files from which an object of this type can be made; null when any will do. */
export const getAllowedFileTypesForQmObject = (type: string | undefined, { Objects }: Partial<CapabilityTree>) =>
  type === FEATURE_LAYER ? new Set([...LAYER_FILES, ...(Objects?.FeatureLayer.Create.GEOJSON ? ['.geojson', '.json'] : [])]) : null;
