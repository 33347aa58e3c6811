/*
 * Draws the pictures for the controls of a call as SVG. The toggles share one builder, which lays
 * a slash over a fixed picture and takes the state as its argument. The two remaining pictures
 * have no state.
 */
import * as glyphs from './glyphs';
import { block, polygon } from './shapes';
import { box, fill, form, icon, paint, path, place, size, stroke, svg } from './svg';

const bare = form('', '');

/** A white picture that is struck through while what it stands for is off. */
const toggle = (canvas: string, picture: string, slash: string, width: number) => {
  // The slash is part of the markup in both states; its colour alone decides whether it can be
  // seen.
  const draw = icon(bare, canvas, ['none'], (colour) => {
    return `${picture}<path d="${slash}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-miterlimit="10"/>`;
  });
  // Left out, the state counts as off, and the slash is drawn.
  return (on?: boolean) => draw(on ? 'none' : 'white');
};

/**
 * Fits canvases about 90 units wide and 89 high. The microphone is narrower and the presenting
 * picture far smaller, so they bring their own slashes.
 */
const SLASH = 'M5 5L85 84';
const waves = 'M52 33a17 17 0 0 1 0 23M61 22a32 32 0 0 1 0 45M70 12a46 46 0 0 1 0 65';
const speaker = polygon([[4, 31], [20, 31], [40, 13], [40, 76], [20, 58], [4, 58]], 3); // prettier-ignore
const holder = 'M11 38v6a26 26 0 0 0 52 0v-6M37 70v13M19 84h36';
const screen = `<rect x="0.5" y="4.5" width="24" height="19" rx="2.5" fill="none" stroke="#fff"/>`;
/**
 * Points upwards, with its tip at 12.5, the middle of the 25 units that the picture is wide.
 */
const arrow = polygon([[12.5, 8], [18, 14], [14.5, 14], [14.5, 20], [10.5, 20], [10.5, 14], [7, 14]]); // prettier-ignore

/** The controls of a call. */
export const ToggleCamera = toggle(
  `${size(30, 30)} ${box(91.94, 89.16)}`,
  fill('white', place(glyphs.videoOutline, 91.94, 61, 0, 14)),
  SLASH,
  5,
);
export const ToggleSound = toggle(
  `${size(30, 30)} ${box(90, 89.16)}`,
  fill('#fff', path(speaker)) + stroke('#fff', 5, path(waves)),
  SLASH,
  5,
);
export const ToggleMic = toggle(
  `${size(30, 36)} ${box(73.88, 89.16)}`,
  paint('white', 'none', 0, path(block(24, 3, 26, 54, 13))) + stroke('white', 5, path(holder)),
  'M5 5L69 84',
  5,
);
/** Without a viewBox: it keeps its size wherever it is drawn. */
export const TogglePresent = toggle(size(25, 28), screen + fill('#fff', path(arrow)), 'M2 3L23 25', 1);
export const CallEnd = () => svg(bare, `${size('24px', '24px')} ${box(24, 24)} fill="#ffffff"`, place(glyphs.phoneHangup, 24, 24));
export const Broadcaster = () => svg(bare, `${size(32, 32)} ${box(32, 32)}`, fill('#f44e51', place(glyphs.video, 28, 28, 2, 2)));
