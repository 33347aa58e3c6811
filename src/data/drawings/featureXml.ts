import type { Element } from '../../core/xml';
import { ServiceRegistry } from '../services';
import { element, isElementName } from './element';
import type { AnnotationFeature, FeatureGeometry, FeatureProperties } from './feature';
import { FeatureType } from './featureTypes';
import { closestLegacyLineThickness } from './lineThickness';
import { XmlNamespace } from './namespace';
import { randomString } from './randomString';

/** The item holds these fields in elements of their own, or only the page reads them: they must not stand among the properties too. */
const NOT_AMONG_PROPERTIES = new Set('selected force id uri notes label modifiedBy modifiedAt createdBy createdAt'.split(' '));

const getTypeStr = (value: unknown) => {
  if (typeof value === 'number') return value % 1 ? 'float' : 'int';
  return typeof value === 'boolean' ? 'bool' : 'str';
};

const createProperty = ([name, value]: [string, unknown]) => {
  if (NOT_AMONG_PROPERTIES.has(name) || value === null || value === undefined || !isElementName(name)) return undefined;
  const hasCodes = name === 'lineWidth' && !ServiceRegistry.Capabilities.hasNumericLineThicknessCapability();
  const written = hasCodes ? closestLegacyLineThickness(value) : value;
  return element(name, { data_type: getTypeStr(written) }, String(written));
};

const createProperties = (properties: FeatureProperties) => element('properties', {}, Object.entries(properties).map(createProperty));

const createColor = (name: string, color?: string) => (color ? element(name, {}, element('color', {}, color)) : undefined);

const createStyle = ({ color, fill }: FeatureProperties) =>
  color || fill ? element('style', {}, createColor('pen', color), createColor('fill', fill)) : undefined;

const createCoordinates = ({ type, coordinates }: FeatureGeometry) =>
  element('coordinates', {}, type === 'Point' ? coordinates.join(',') : coordinates.map(String).join(' '));

const fileName = (address: string) => address.slice(address.lastIndexOf('/') + 1);

const POINTS: Record<string, ((properties: FeatureProperties) => [string, Record<string, unknown>]) | undefined> = {
  [FeatureType.TEXT]: ({ label }) => ['text', { value: label }],
  [FeatureType.CIRCLE]: ({ radius }) => ['circle', { radius }],
  [FeatureType.ICON]: ({ uri }) => ['icon', { uri: fileName(uri) }],
};

const createAnnotation = ({ geometry, properties }: AnnotationFeature) => {
  const { type, label, notes } = properties;
  const point = geometry.type === 'Point' ? POINTS[type ?? '']?.(properties) : undefined;
  const outline = { LineString: 'linestring', Polygon: 'Polygon' }[geometry.type];
  const [name, attributes] = point ?? [outline, {}];
  if (!name) return undefined;
  return element(
    name,
    attributes,
    createCoordinates(geometry),
    label && name !== 'text' ? element('label', {}, label) : undefined,
    notes ? element('longlabel', {}, notes) : undefined,
    createStyle(properties),
    createProperties(properties),
  );
};

/** The item under which the server keeps a drawing; nothing for a feature that is none. */
export const featureItem = (feature: AnnotationFeature): Element | undefined => {
  const annotation = createAnnotation(feature);
  const id = feature.properties.id || feature.id || randomString();
  return annotation && element('item', { id }, element('feature', { xmlns: XmlNamespace.Whiteboard }, annotation));
};
