import type { MouseEvent } from 'react';
import type { HtmlViewProps } from './htmlViewTypes';

/** Markup from somewhere else, which has to be cleaned before. */
export const HtmlView = ({ html, color, linkColor, fontFamily, fontSize, onLink }: HtmlViewProps) => {
  // Left to the browser, a link would put another page in the place of the app.
  const follow = (event: MouseEvent) => {
    const link = (event.target as Element).closest('a');
    if (!link) return;
    event.preventDefault();
    onLink(link.getAttribute('href') ?? '');
  };
  const paint = (view: HTMLElement | null) => view?.querySelectorAll('a').forEach((link) => (link.style.color = linkColor));
  return (
    <div
      ref={paint}
      onClick={follow}
      onAuxClick={follow}
      style={{ color, fontSize, fontFamily, overflowWrap: 'anywhere', userSelect: 'text' }}
      dangerouslySetInnerHTML={{ __html: html }}
    />
  );
};
