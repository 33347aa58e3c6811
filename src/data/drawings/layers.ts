import { drawingsWith, FeatureType } from './kinds';

/** The kind of layer that something on a map lies on. */
export const Layer = { Annotation: 0, Marker: 1, ArcGISFeatureService: 2, GeoJSON: 3, WFS: 4 } as const;
export type LayerKind = (typeof Layer)[keyof typeof Layer];

const DRAWINGS = drawingsWith(() => true);
const SHAPES = drawingsWith(({ handles }) => handles === 'all');

const kinds = (list: LayerKind[]): ReadonlySet<LayerKind | undefined> => new Set(list);

/** What can be done with what lies on which layer. */
export const LayerConfig = {
  SELECTABLE_LAYERS: kinds(Object.values(Layer)),
  /** Their features carry attributes. */
  ATTRIBUTES_LAYERS: kinds([Layer.ArcGISFeatureService, Layer.GeoJSON, Layer.WFS]),
  INTERNAL_LAYERS: kinds([Layer.Annotation, Layer.Marker]),
  INTERNAL_MOVEABLE_LAYERS: kinds([Layer.Annotation]),
  INTERNAL_MOVABLE_FEATURES: DRAWINGS,
  INTERNAL_SELECTABLE_FEATURES: DRAWINGS,
  TRANSFORM_CAPABILITIES_WHITELIST: {
    translateFeature: SHAPES,
    scale: SHAPES,
    rotate: drawingsWith(({ handles }) => handles !== 'none'),
    translate: SHAPES,
    stretch: SHAPES,
  },
  ANNOTATION_TYPES: new Set<string | undefined>([...DRAWINGS, FeatureType.COORD]),
};
