import { first, type Element } from '../../core/xml';
import { ApiEndpoints } from '../../net/endpoints';
import { buildEndpoint } from '../../net/servers';
import { ServiceRegistry } from '../services';
import { Item } from './item';
import { kindOf, type DrawingType } from './kinds';
import { LEGACY_THICKNESS } from './lineThickness';
import { GRID_ORIGIN } from './mapStyle';

/** Positions are x before y: degrees on a map, units of the extent on an image, where y grows upwards. */
export type FeatureGeometry = { type: string; coordinates: any };
export type FeatureProperties = { type?: string; label?: string; notes?: string; color?: string; fill?: string; [name: string]: any };

/** A drawing on a map or an image, as the store and the pages hand it round. */
export type AnnotationFeature = { id: string; type?: 'Feature'; geometry: FeatureGeometry; properties: FeatureProperties };

type Text = string | null;
type FeatureMetadata = { id: string; modifiedAt: Text; modifiedBy: Text; createdAt: Text; createdBy: Text };

type Coerce = (properties: FeatureProperties, annotation: Element) => void;

const isMissing = (value: unknown) => value === undefined || value === null || value === '';

const withDefault = (properties: FeatureProperties, name: string, value: unknown) => {
  if (isMissing(properties[name])) properties[name] = value;
};

/** What some kinds still need once they have been read. */
const coerceXML: { [type in DrawingType]?: Coerce } = {
  icon: (properties, annotation) => {
    // A way that leads elsewhere would bring any file onto everybody's map.
    properties.iconName = (annotation.getAttribute('uri') ?? '').split(/[/\\]/).at(-1);
    properties.uri = buildEndpoint(ApiEndpoints.WHITEBOARD_ICON + properties.iconName);
  },
  text: (properties, annotation) => {
    properties.label = annotation.getAttribute('value') || 'undefined';
    withDefault(properties, 'textSize', 1);
  },
  grid: (properties) => {
    withDefault(properties, 'grid-size', 4);
    withDefault(properties, 'gridOrigin', GRID_ORIGIN.topLeft);
  },
};

const coerceEvery: Coerce = (properties, annotation) => {
  const label = first(annotation, 'label')?.textContent;
  const notes = first(annotation, 'longlabel')?.textContent;
  if (label) properties.label = label;
  if (notes) properties.notes = notes;
  withDefault(properties, 'color', '000000');
  if (!ServiceRegistry.Capabilities.hasNumericLineThicknessCapability()) {
    properties.lineWidth = LEGACY_THICKNESS[properties.lineWidth] ?? LEGACY_THICKNESS[1];
  }
};

const readValue = (property: Element) => {
  const text = property.textContent ?? '';
  if (!text) return null;
  switch (property.getAttribute('data_type')) {
    case 'int':
      return parseInt(text, 10);
    case 'float':
      return parseFloat(text);
    case 'bool':
      return text.trim().toLowerCase() === 'true';
    default:
      return text.trim();
  }
};

const elementsOf = (parent?: Element) => Array.from(parent?.childNodes ?? []).filter((node): node is Element => node.nodeType === 1);

const readProperties = (element?: Element): FeatureProperties =>
  Object.fromEntries(elementsOf(element).map((property) => [property.tagName, readValue(property)]));

/** "1,2" is a point, "1,2 3,4" a line. */
const readGeometry = (text: string): FeatureGeometry => {
  const positions = text.split(' ').map((position) => position.split(',').map(Number));
  return positions.length > 1 ? { type: 'LineString', coordinates: positions } : { type: 'Point', coordinates: positions[0] };
};

export class Feature {
  constructor(
    readonly metadata: FeatureMetadata,
    readonly geometry: FeatureGeometry,
    readonly properties: FeatureProperties,
  ) {}

  /** Reads the item under which the server keeps a drawing; gives nothing for what is none, and fails when a part lacks. */
  static fromXML(item: Element): Feature | undefined {
    const text = (name: string) => item.getAttribute(name) ?? '';
    const annotation = elementsOf(first(item, 'feature'))[0];
    const coordinates = annotation && first(annotation, 'coordinates');
    if (!coordinates) throw new Error('A feature without its coordinates');

    const properties = readProperties(first(annotation, 'properties'));
    // On a map such an id is a person's or a file's, whose mark the drawing would take away from everybody.
    if (!kindOf(properties.type) || text('id').includes('@')) return undefined;
    coerceEvery(properties, annotation);
    coerceXML[properties.type as DrawingType]?.(properties, annotation);
    const metadata = {
      id: text('id'),
      modifiedAt: text('timestamp'),
      modifiedBy: text('publisher'),
      createdAt: text('created_timestamp'),
      createdBy: text('creator'),
    };
    return new Feature(metadata, readGeometry((coordinates.textContent ?? '').trim()), properties);
  }

  static fromObject({ id, geometry, properties }: AnnotationFeature): Feature | undefined {
    const { modifiedAt = null, modifiedBy = null, createdAt = null, createdBy = null, ...own } = properties;
    return kindOf(own.type) && new Feature({ id, modifiedAt, modifiedBy, createdAt, createdBy }, geometry, own);
  }

  toObject(): AnnotationFeature {
    const { id, ...metadata } = this.metadata;
    return { id, type: 'Feature', geometry: this.geometry, properties: { ...this.properties, ...metadata } };
  }

  toXML() {
    return new Item.Builder('Feature', this.toObject()).build();
  }
}
