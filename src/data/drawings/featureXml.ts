import type { Element } from '../../core/xml';
import { ServiceRegistry } from '../services';
import { element, isElementName } from './element';
import type { AnnotationFeature, FeatureGeometry, FeatureProperties } from './feature';
import type { DrawingsWith } from './kinds';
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

type Attributes = (properties: FeatureProperties) => Record<string, unknown>;
/** What stands at one point has an element of its own, which also tells how it looks. */
const POINTS: Record<string, Attributes | undefined> = {
  text: ({ label }) => ({ value: label }),
  circle: ({ radius }) => ({ radius }),
  icon: ({ uri }) => ({ uri: fileName(uri) }),
} satisfies Record<DrawingsWith<'shape', 'point' | 'circle'>, Attributes>;

const createAnnotation = ({ geometry, properties }: AnnotationFeature) => {
  const { type = '', label, notes } = properties;
  const attributes = geometry.type === 'Point' ? POINTS[type]?.(properties) : {};
  const name = { Point: type, LineString: 'linestring', Polygon: 'Polygon' }[geometry.type];
  if (!name || !attributes) return undefined;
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
