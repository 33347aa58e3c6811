import sanitizeHtml from 'sanitize-html';

/** Markup that can neither run scripts nor load anything. */
export type CleanHtml = string & { readonly clean: true };

export const sanitize = (html: string) => sanitizeHtml(html) as CleanHtml;
