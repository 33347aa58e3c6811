import type { PresentationSection } from '../../../data/drawings/mapPresentation';
import { i18n } from '../../../i18n';
import type { Category } from './context';
import { fromMetersPerPixel, toMetersPerPixel } from './scale';

/** How a kind of setting is written, and where it lies on a slider from 0 to 100. */
type Kind = {
  text: (value: number) => string;
  toPosition: (value: number) => number;
  toValue: (position: number) => number;
};

const scaleAt = (position: number) => toMetersPerPixel(position / 100);

const KINDS = {
  size: { text: (value) => `${Math.floor(value)}px`, toPosition: (value) => value, toValue: (position) => position },
  opacity: {
    text: (value) => `${Math.floor((value / 255) * 100)}%`,
    toPosition: (value) => (value / 255) * 100,
    toValue: (position) => Math.round((position / 100) * 255),
  },
  scale: {
    text: (value) => `${Math.floor(value)}mpp`,
    toPosition: (value) => Math.floor(fromMetersPerPixel(value) * 100),
    toValue: scaleAt,
  },
} satisfies Record<string, Kind>;

type Field = keyof PresentationSection;

export type Row = {
  /** Below "presentation". */
  label: string;
  kind: keyof typeof KINDS | 'choice';
  /** Two of them are the ends of a range. */
  fields: [Field, Field?];
  /** Says what the chosen scales mean. */
  info?: string;
  /** It counts in classic mode too. */
  isClassic?: boolean;
};

const size = (field: Field): Row => ({ label: field, kind: 'size', fields: [field] });
const scale = (field: Field): Row => ({ label: field, kind: 'scale', fields: [field], info: field });

const COMMON: Row[] = [
  { label: 'labels', kind: 'scale', fields: ['labelDeclutterThreshold', 'labelThreshold'], info: 'labels' },
  size('labelSize'),
  scale('opacityThreshold'),
  { label: 'opacity', kind: 'opacity', fields: ['opacity'] },
];
const ADAPTIVE: Row = {
  label: 'adaptivePresentation',
  kind: 'scale',
  fields: ['simplifiedThreshold', 'clusterThreshold'],
  info: 'presentation',
};

export const ROWS: Record<Category, Row[]> = {
  annotation: [size('iconSize'), ...COMMON],
  external: [ADAPTIVE, size('iconSize'), ...COMMON, scale('orientationThreshold'), size('orientationSize')],
  file: [scale('clusterThreshold'), size('iconSize'), ...COMMON],
  user: [
    { label: 'iconColor', kind: 'choice', fields: ['iconColor'], isClassic: true },
    ADAPTIVE,
    { ...size('iconSize'), isClassic: true },
    ...COMMON,
  ],
};

/** What a member's icon can take its colour from. */
export const ICON_COLORS = [
  { value: 'DEPT', text: 'presentation:iconColorDepartment' },
  { value: 'USER', text: 'presentation:iconColorUser' },
  { value: 'NETWORK', text: 'presentation:iconColorNetwork' },
  { value: 'STATUS', text: 'presentation:iconColorStatus' },
];

const valuesOf = ({ fields }: Row, config: PresentationSection) => fields.flatMap((field) => (field ? [Number(config[field])] : []));

/** How a setting stands. */
export const valueText = (row: Row, config: PresentationSection) => {
  if (row.kind === 'choice') return i18n.t(ICON_COLORS.find(({ value }) => value === config.iconColor)?.text ?? '');
  // The one size that is shown as it is stored.
  if (row.label === 'orientationSize') return `${config.orientationSize}px`;
  return valuesOf(row, config).map(KINDS[row.kind].text).join(' | ');
};

type SliderRow = Row & { kind: keyof typeof KINDS };

export const positionsOf = (row: SliderRow, config: PresentationSection) => valuesOf(row, config).map(KINDS[row.kind].toPosition);

/** Both ends of a range are written, whichever has moved. */
export const changesOf = ({ kind, fields }: SliderRow, positions: readonly number[]): Partial<PresentationSection> =>
  Object.fromEntries(positions.map((position, index) => [fields[index], KINDS[kind].toValue(position)]));

/** What the places of the thumbs mean. */
export const infoText = ({ kind, info }: SliderRow, positions: readonly number[]) => {
  if (!info) return `${Math.floor(positions[0])}${kind === 'size' ? 'px' : '%'}`;
  const [min, max] = positions.map((position) => Math.floor(scaleAt(position)));
  return i18n.t(`presentation:tooltips:${info}:info`, { value: min, min, max }).replaceAll('<br />', '\n');
};
