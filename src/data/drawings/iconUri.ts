import { encode } from 'js-base64';
import memoize from 'lodash/memoize';
import { EXTERNAL_LOCATION_REPLACEMENT } from '../../core/colors';
import { DOMParser, XMLSerializer } from '../../core/xml';

const placeholder = new RegExp(EXTERNAL_LOCATION_REPLACEMENT, 'gi');

const draw = (_name: string, svg: string, color: string, width?: number, height?: number) => {
  const coloured = svg.replace(placeholder, color.startsWith('#') ? color : `#${color}`);
  const document = new DOMParser().parseFromString(coloured, 'image/svg+xml');
  if (width !== undefined) document.documentElement?.setAttribute('width', String(width));
  if (height !== undefined) document.documentElement?.setAttribute('height', String(height));
  return `data:image/svg+xml;base64,${encode(new XMLSerializer().serializeToString(document))}`;
};

/** An icon in a colour and size of its own. Each is drawn once: a map shows the same few over and over. */
export const getDataUri = memoize(draw, (name, _svg, color, width, height) => [name, color, width, height].join());
