/*
 * Draws the icons of the app's frame: the talk buttons, their two small signs, the emergency sign
 * and a drag handle. The path pieces that several drawings need are built once when the module
 * loads. Each entry is a function that returns SVG text, and the two talk buttons go through one
 * helper, so that they differ in their emblem alone and take the colour of the ring as their one
 * argument.
 */
import { QM_GREEN } from '../core/colors';
import * as glyphs from './glyphs';
import { letters } from './letters';
import { disc, ring } from './shapes';
import { box, DATA_URI, fill, form, icon, markup, path, place, single, size, solid, stroke } from './svg';

/**
 * Neither line break nor indent around the data URI, unlike the ready-made forms.
 */
const uri = form(DATA_URI, '');

const dots = [60, 98.5, 137].flatMap((y) => [disc(78, y, 13), disc(119, y, 13)]).join('');

const face = path(disc(100, 100, 100));
/**
 * The outer radius is 95 and the inner 95 - 8 = 87, so a rim of 5 of the dark face stays visible
 * outside the ring.
 */
const faceRing = path(ring(100, 100, 95, 8));
const word = letters('PTT', 79, 146, 16);

/** The face of the talk button; its ring tells the state of the channel. */
const talkButton = (emblem: string) =>
  icon(uri, box(200, 200), ['#77bc85'], (colour) => fill('#2e343b', face) + fill(colour, faceRing) + emblem + stroke('#ededed', 2, word));

export const ShellIcons = {
  softButton: single(markup, 30, 30, glyphs.gestureTapButton, QM_GREEN),
  pushToTalk: single(markup, 35, 35, glyphs.radioHandheld, QM_GREEN),
  /** Stands at both ends of the emergency button. */
  emergencySign: icon(
    markup,
    box(210, 210),
    [],
    () => fill('#b00000', path(disc(105, 105, 105))) + fill('#fff', place(glyphs.alert, 140, 140, 35, 25)),
  ),

  dragHandle: solid(uri, `${box(197, 197)} ${size(197, 197)}`, path(dots), '#5c6670'),
  defaultButton: talkButton(fill('#fff', place(glyphs.radioHandheld, 60, 84, 70, 46))),
  zelloButton: talkButton(fill('#fff', place(glyphs.accountVoice, 84, 74, 58, 54))),
};
