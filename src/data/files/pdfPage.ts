/** What the page that draws PDF files offers to the app, as global functions. */
export type PdfPage = {
  /** The file's size. The page asks for those pieces that it needs, and shows the first page by itself. */
  load: (size: number) => void;
  renderPage: (page: number, scale: number) => void;
  /** A piece that it has asked for, as base64. */
  receive: (start: number, piece: string) => void;
  /** A character map that it has asked for, as base64; an empty text when it cannot be had. */
  receiveMap: (name: string, map: string) => void;
};

/** What the page tells, as texts: the name, and what belongs to it behind colons. */
export const PDF_MESSAGE = {
  /** How many pages there are. */
  COUNT: 'setCounter',
  /** From which byte it needs the file, and up to which. */
  PIECE: 'piece',
  /** Which character map it needs. */
  MAP: 'map',
  /** Which page is in sight now. */
  DRAWN: 'drawn',
  /** Which page cannot be drawn, or not with all its letters; 0 when the file is none that it can read. */
  BROKEN: 'broken',
} as const;
