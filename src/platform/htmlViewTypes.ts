export interface HtmlViewProps {
  html: string;
  color: string;
  linkColor: string;
  fontFamily: string;
  fontSize: number;
  /** A pressed link goes here and nowhere else. */
  onLink: (link: string) => void;
}
