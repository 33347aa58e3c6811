import { FeatureType } from './featureTypes';

/** The kind of layer that something on a map lies on. */
export const Layer = { Annotation: 0, Marker: 1, ArcGISFeatureService: 2, GeoJSON: 3, WFS: 4 } as const;
export type LayerKind = (typeof Layer)[keyof typeof Layer];

const { TEXT, ICON, CIRCLE, COORD, MEASURE, PEN, RECT, GRID, QVBX, LINE_STRING, POLYGON } = FeatureType;
const DRAWINGS = [ICON, PEN, TEXT, RECT, POLYGON, CIRCLE, LINE_STRING, QVBX, GRID, MEASURE];
const SHAPES = [PEN, LINE_STRING, POLYGON, RECT, QVBX];

const types = (list: string[]): ReadonlySet<string | undefined> => new Set(list);
const kinds = (list: LayerKind[]): ReadonlySet<LayerKind | undefined> => new Set(list);

/** What can be done with what lies on which layer. */
export const LayerConfig = {
  SELECTABLE_LAYERS: kinds(Object.values(Layer)),
  /** Their features carry attributes. */
  ATTRIBUTES_LAYERS: kinds([Layer.ArcGISFeatureService, Layer.GeoJSON, Layer.WFS]),
  INTERNAL_LAYERS: kinds([Layer.Annotation, Layer.Marker]),
  INTERNAL_MOVEABLE_LAYERS: kinds([Layer.Annotation]),
  INTERNAL_MOVABLE_FEATURES: types(DRAWINGS),
  INTERNAL_SELECTABLE_FEATURES: types(DRAWINGS),
  TRANSFORM_CAPABILITIES_WHITELIST: {
    translateFeature: types(SHAPES),
    scale: types(SHAPES),
    rotate: types([...SHAPES, GRID, ICON, TEXT]),
    translate: types(SHAPES),
    stretch: types(SHAPES),
  },
  ANNOTATION_TYPES: types([TEXT, CIRCLE, COORD, MEASURE, PEN, RECT, GRID, QVBX, LINE_STRING, POLYGON, ICON]),
};
