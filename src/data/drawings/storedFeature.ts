/*
 * Searches the whiteboards in the store one after another and returns the first drawing with the
 * id, passing over the `isStamping` switch, which is no record.
 */
import type { AnnotationFeature } from './feature';
import type { WhiteboardRecord, Whiteboards } from './slices';

/** A drawing as it stands, wherever it has been drawn. */
export const storedFeature = (whiteboards: Whiteboards, id: string | undefined): AnnotationFeature | undefined => {
  if (id === undefined) return undefined;
  for (const whiteboard of Object.values<WhiteboardRecord | boolean | undefined>(whiteboards)) {
    const feature = typeof whiteboard === 'object' && whiteboard.features?.[id];
    if (feature) return feature;
  }
  return undefined;
};
