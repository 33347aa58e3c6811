import type { InformationRow } from '../../ui/InformationBlock';
import { sanitize } from '../../ui/sanitize';
import { urlify } from '../../ui/urlify';

const HIDDEN = new Set(['feed_ids', 'integration_id']);
/** How something is drawn says nothing about it. */
const HIDDEN_AT_TOP = new Set(['geometry', 'styleurl', 'style', 'fill', 'fill-opacity', 'stroke', 'stroke-width', 'stroke-opacity']);
const PLAIN_AT_TOP = new Set(['id', 'baken-id']);

/** "createdAt" and "stroke_width" are written for programs. */
const readable = (key: string) =>
  key
    .replace('_', ' ')
    .replace(/[A-Z\d]+/g, ' $&')
    .trim();

/** The part of an id that people know. */
const shortId = (id: string) => (id.includes('@') ? id.split('@', 1)[0] : id.slice(id.indexOf('_') + 1));

/** Whatever is known of something, as rows: its descriptions, which may be markup, apart from all else. */
export const preparedRows = (data: object) => {
  const rows: InformationRow[] = [];
  const descriptions: InformationRow[] = [];

  const walk = (record: object, level: number, root: string) => {
    const isTop = level === 1;
    for (const [key, found] of Object.entries(record)) {
      if (HIDDEN.has(key) || (isTop && HIDDEN_AT_TOP.has(key.toLowerCase()))) continue;
      if (typeof found === 'object' && found !== null) {
        const label = readable(Array.isArray(record) ? String(Number(key) + 1) : key);
        const group = isTop ? label : root;
        rows.push({ label, value: '', level, root: group });
        walk(found, level + 1, group);
        continue;
      }
      const value = typeof found === 'string' ? found.trim() : found;
      const html = key.toLowerCase() === 'description' && value ? sanitize(String(value)) : undefined;
      if (html) {
        descriptions.push({ value: html, level, root, isDescription: true });
        continue;
      }
      const isPlain = typeof value !== 'string' || (isTop && PLAIN_AT_TOP.has(key));
      const shown = isTop && key === 'id' && typeof value === 'string' ? shortId(value) : value;
      rows.push({ label: readable(key), value: isPlain ? shown : urlify(value), level, root });
    }
  };
  walk(data, 1, '');
  return { rows, descriptions };
};
