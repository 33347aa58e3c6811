const DEGREES: Record<number, number> = { 3: 180, 6: 90, 8: 270 };

/** How far a picture has to be turned clockwise to stand upright, by its EXIF orientation. Mirrored ones stay as they are. */
export const getImageRotation = (orientation?: number) => DEGREES[orientation ?? 1] ?? 0;
