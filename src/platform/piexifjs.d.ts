/**
 * Types the part of piexifjs that reads, builds, inserts and removes EXIF data, with pictures and
 * EXIF blocks passed as strings.
 */
declare module 'piexifjs' {
  type Tags = Record<number, unknown>;
  /** By their names in the EXIF standard. */
  export type Exif = { '0th'?: Tags; Exif?: Tags; GPS?: Tags; Interop?: Tags; '1st'?: Tags; thumbnail?: string | null };
  const piexif: {
    load: (data: string) => Exif;
    dump: (exif: Exif) => string;
    insert: (exif: string, jpeg: string) => string;
    remove: (jpeg: string) => string;
    ImageIFD: Record<'Make' | 'Orientation', number>;
    ExifIFD: Record<'PixelXDimension' | 'PixelYDimension' | 'MakerNote' | 'UserComment', number>;
    GPSIFD: Record<'GPSLatitudeRef' | 'GPSLatitude' | 'GPSLongitudeRef' | 'GPSLongitude', number>;
    GPSHelper: {
      /**
       * Each pair is a numerator and a denominator. The way back also needs the ref, because the
       * hemisphere decides the sign.
       */
      degToDmsRational: (degrees: number) => [number, number][];
      dmsRationalToDeg: (dms: [number, number][], ref: string) => number;
    };
  };
  export default piexif;
}
