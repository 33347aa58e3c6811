import type { MouseEvent } from 'react';
import type { HtmlViewProps } from './htmlViewTypes';

/** Markup from somewhere else, which has to be cleaned before. */
export const HtmlView = ({ html, color, fontSize, onLink }: HtmlViewProps) => {
  // Left to the browser, a link would put another page in the place of the app.
  const follow = (event: MouseEvent) => {
    const link = (event.target as Element).closest('a');
    if (!link) return;
    event.preventDefault();
    onLink(link.getAttribute('href') ?? '');
  };
  return (
    <div
      onClick={follow}
      onAuxClick={follow}
      style={{ color, fontSize, fontFamily: 'inherit', overflowWrap: 'anywhere', userSelect: 'text' }}
      dangerouslySetInnerHTML={{ __html: html }}
    />
  );
};
