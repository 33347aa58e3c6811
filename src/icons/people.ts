/*
 * Draws the SVG pictures for people, roles, groups, incidents and departments, and gathers them in
 * one object. Frames and emblems are built separately and joined inside the icons, so a star or
 * crown is the same drawing in several of them. The group and incident parts share a grid of 18
 * units, and larger icons scale that grid instead of redrawing it. Emblems whose colour tells the
 * rank are left uncoloured until an icon is called, while their frames are mostly coloured in
 * advance.
 */
import { QM_GREEN, QM_LIGHT_GREEN, QM_SILVER } from '../core/colors';
import { starIcon } from './firstPage';
import * as glyphs from './glyphs';
import { block, cog, crown, disc, frame, pentagon, person, plus, ring, star } from './shapes';
import {
  box,
  fill,
  icon,
  indentedMarkup,
  markup,
  mirror,
  move,
  paint,
  path,
  place,
  single,
  size,
  solid,
  stroke,
  uriOwnLine,
  uriUnindented,
} from './svg';

// Gold marks a manager and silver an assistant, a star a role in an incident and a crown a role in a group.
export const GOLD = '#f5d91c';
export const SILVER = '#e4efe9';
const CYAN = '#00cfff';
const PINK = '#ff0080';

const bigCrown = path(crown(19.5, 1.4, 1.9));
const fullCrown = icon(indentedMarkup, box(39, 29), [''], (colour) => paint(colour, colour, 1, bigCrown));
const struckCrown = icon(indentedMarkup, box(39, 29), [''], (colour) => stroke(colour, 1, bigCrown, path('M2 28L37 1')));
/**
 * Without the second argument the crown is filled; struck, it is just an outline with a line
 * across, which a filled crown in the same colour would swallow.
 */
const crownIcon = (colour: string, struck?: boolean) => (struck ? struckCrown : fullCrown)(colour);

const imtBox = box(20.33, 19.36);
const imtFrame = stroke('#edd766', 1.5, path('M10.165 1.4L19.3 18.2H1.03z'));
const imtStar = path(star(10.165, 12.3, 4.9));
const imtCrown = path(crown(10.165, 8.9, 0.5));
const imtStarIcon = icon(indentedMarkup, imtBox, ['#ffffff'], (colour) => imtFrame + paint(colour, '#edd766', 0.25, imtStar));
/**
 * Unlike the star, this has an empty default, so callers should name the colour.
 */
const imtCrownIcon = icon(indentedMarkup, imtBox, [''], (colour) => imtFrame + fill(colour, imtCrown));

// A group is a ring and an incident a pentagon; what they hold tells the rest. All are drawn on 18 by 18.
const small = box(18, 18);
/**
 * Brings the grid of 18 to 38.07, the height of the boxes that use it.
 */
const enlarged = (...drawings: string[]) => move('scale(2.115)', ...drawings);
const dot = (x: number, y: number) => path(disc(x, y, 1.9));
const groupRing = fill(CYAN, path(ring(9, 9, 8.9, 1.9)));
/**
 * Ends at x = 8.2, short of the middle at 9. Mirrored across a width of 18, the other half begins
 * at 9.8, which leaves a gap of 1.6 between the two colours of sharedRing. Its radii of 8.9 and 7
 * match those of groupRing.
 */
const leftHalf = path('M8.2.14a8.9 8.9 0 0 0 0 17.72v-1.94a7 7 0 0 1 0-13.84z');
const sharedRing = fill(CYAN, leftHalf) + fill(PINK, mirror(18, leftHalf));
/**
 * The outlines share one path so that the inner pentagon can cut the outer one; as two elements
 * they would fill the middle. It is kept without a colour because cloneIncidentIcon takes its
 * colour from the caller, while incident is fixed to gold.
 */
const incidentFrame = path(pentagon(9, 9.4, 9.4, 1.2) + pentagon(9, 9.4, 7, 0.6));
const incident = fill(GOLD, incidentFrame);
/**
 * Its radius of 4.9 keeps it inside the ring's inner radius of 7.
 */
const smallIncident = fill(GOLD, path(pentagon(9, 9.3, 4.9, 0.6)));
const smallStar = path(star(9, 9.4, 5.4));
const smallCrown = path(crown(9, 5.4, 0.52));

const figure = path(person(17.1, 1.2, 1.94));
/**
 * The backing is painted first with a line of 2.3, so it shows 1.15 beyond the figure as a rim. It
 * is transparent unless a caller passes a second colour, as selectUserIcon does not.
 */
const individualIncidentIcon = icon(
  indentedMarkup,
  box(34.2, 33.51),
  [CYAN, 'transparent'],
  (colour, backing) => paint(backing, backing, 2.3, figure) + fill(colour, figure),
);

/** Somebody behind another person at the left: the head, and what shows of the shoulders. */
const companion = disc(5, 5, 5) + 'M.4 12.4C2 14.2 3 16.4 3 19v3.8h11.6V19c0-4.4-4-6.9-9.6-6.9-1.7 0-3.2.1-4.6.3z';
const shoulders = 'M1 37.4v-3.8c0-6.2 7.4-9.2 17.4-9.2s17.4 3 17.4 9.2v3.8z';
/**
 * Signs such as the plus and the cog are centred on this same point, 18.39 and 11.3, so moving the
 * head means moving them too.
 */
const head = disc(18.39, 11.3, 11.1);

/**
 * Stands beside the upper person of rosterIcon, and the cross beside the lower one. Both are bare
 * data for the card's single path, since in the card's own colour they would not show as separate
 * shapes.
 */
const tick = 'M18 12.4l1.8-1.8 2.1 2.1 4.1-4.7 1.9 1.6-5.9 6.8z';
const cross = 'M18.4 26.2l1.8-1.8 2.4 2.4 2.4-2.4 1.8 1.8-2.4 2.4 2.4 2.4-1.8 1.8-2.4-2.4-2.4 2.4-1.8-1.8 2.4-2.4z';

/**
 * One bar above the centre at 20, 23, turned to the four diagonals. It spans the distances 6.5 to
 * 12.5 from the centre and so overlaps the ring of radius 7.5 by 1, which leaves no gap at the
 * joint.
 */
const spokes = [45, 135, 225, 315].map((angle) => move(`rotate(${angle} 20 23)`, path(block(18.6, 10.5, 2.8, 6)))).join('');

// A department above its three parts
const boxes = [0.8, 15.2, 29.6];
/**
 * The connecting lines run slightly into the frames, from 9 where the upper frame ends at 9.5, and
 * to 20 where the lower ones begin at 19.4. deptManagerIcon paints coloured blocks before this
 * chart: they are 8.6 wide for openings of 7.8, so the frames hide 0.4 at both sides.
 */
const chart = [
  'M20.2 9h2.6v4.4h14.7V20h-2.6v-4H8.1v4H5.5v-6.6h14.7z',
  frame(14.5, 0.5, 14, 9, 2.4),
  ...boxes.map((x) => frame(x, 19.4, 12.6, 12, 2.4)),
]
  .map(path)
  .join('');

/**
 * The plain entries accept a colour, while the gold and silver ones take no arguments and fix it.
 */
export const peopleIcons = {
  starIcon,
  goldStarIcon: () => starIcon(GOLD),
  silverStarIcon: () => starIcon(SILVER),
  crownIcon,
  goldCrownIcon: () => crownIcon(GOLD),
  silverCrownIcon: () => crownIcon(SILVER),
  groupMember: () => crownIcon(QM_LIGHT_GREEN, true),
  imtStarIcon,
  goldImtStarIcon: () => imtStarIcon('#fccd03'),
  silverImtStarIcon: () => imtStarIcon(SILVER),
  imtCrownIcon,
  // Uses its own gold, and the silver crown below its own grey, so a change to GOLD or SILVER does
  // not reach them.
  goldImtCrownIcon: () => imtCrownIcon('#fccd03'),
  silverImtCrownIcon: () => imtCrownIcon('#C0C0C0'),

  individualIncidentIcon,
  selectUserIcon: () => individualIncidentIcon(QM_GREEN),
  individualOutlineIcon: icon(markup, box(34.2, 33.51), [QM_SILVER], (colour) => stroke(colour, 2.6, path(person(17.1, 1.6, 1.87)))),
  peopleIcon: solid(uriOwnLine, box(41.22, 27.78), path(person(13.8, 0.2, 1.72)) + move('translate(26.5 4.8)', path(companion)), '#ffffff'),
  rosterIcon: solid(
    indentedMarkup,
    `${box(29.31, 39.96)} ${size(29.31, 39.96)}`,
    path(block(0, 0, 29.31, 39.96, 3) + person(9.8, 6, 0.75) + person(9.8, 22, 0.75) + tick + cross),
    '#00ff67',
  ),
  teamListIcon: solid(indentedMarkup, `${box(197.44, 183)} ${size(197.44, 183)}`, place(glyphs.accountGroup, 197.44, 183), 'lime'),
  applyTeamListIcon: icon(
    indentedMarkup,
    box(17.2, 19.88),
    ['lime'],
    (colour) =>
      stroke(
        colour,
        0.75,
        path(person(8.6, 9.2, 0.62)),
        path(disc(2.6, 12.8, 1.5)),
        path(disc(14.6, 12.8, 1.5)),
        path('M.5 19.1v-1c0-1.1.8-1.7 2-1.7M16.7 19.1v-1c0-1.1-.8-1.7-2-1.7'),
      ) + fill(colour, path('M8.6.3l3.6 4H9.8v3.4H7.4V4.3H5z')),
  ),

  groupIcon: solid(indentedMarkup, small, path(ring(9, 9, 8.9, 1.9)) + dot(9, 5.8) + dot(6, 11) + dot(12, 11), CYAN),
  groupShareIcon: icon(indentedMarkup, small, [], () => sharedRing + fill(PINK, dot(6.2, 9)) + fill(CYAN, dot(11.8, 9))),
  groupIncidentIcon: icon(indentedMarkup, small, [], () => groupRing + smallIncident),
  groupIncidentShareIcon: icon(indentedMarkup, small, [], () => sharedRing + smallIncident),
  groupImtIcon: icon(
    indentedMarkup,
    box(110.45, 94.6),
    [],
    () =>
      stroke('#f1d84e', 6, path('M55.2 4L106.4 90.6H4zM55.2 58v32M55.2 58L31 45M55.2 58l24.2-13')) +
      fill('#f5cd46', path(star(55.2, 37.5, 15.5))) +
      fill('#e6e6e6', path(crown(34, 66, 1.25)), path(crown(76.4, 66, 1.25))),
  ),
  incidentIcon: icon(
    indentedMarkup,
    small,
    [],
    () => incident + fill('#f90606', dot(9, 12.6)) + fill(CYAN, dot(6.2, 7.9)) + fill('#04a504', dot(11.8, 7.9)),
  ),
  incidentCommanderIcon: icon(indentedMarkup, box(18, 17.26), [''], (colour) => incident + fill(colour, smallStar)),
  incidentManagementIcon: icon(indentedMarkup, box(39.7, 38.07), [''], (colour) => enlarged(incident, fill(colour, smallCrown))),
  groupCommanderIcon: icon(indentedMarkup, box(38.07, 38.07), [''], (colour) => enlarged(groupRing, fill(colour, smallStar))),
  groupManagementIcon: icon(indentedMarkup, small, [''], (colour) => groupRing + fill(colour, smallCrown)),
  groupShareCommanderIcon: icon(indentedMarkup, box(38.07, 38.07), [''], (colour) => enlarged(sharedRing, fill(colour, smallStar))),
  groupShareManagementIcon: icon(indentedMarkup, small, [''], (colour) => sharedRing + fill(colour, smallCrown)),

  deptManagerIcon: icon(
    indentedMarkup,
    box(43.01, 32),
    ['#00ff67'],
    (colour) =>
      ['#ff0043', '#8200ff', '#2500ff'].map((inside, n) => fill(inside, path(block(boxes[n] + 2, 21, 8.6, 8)))).join('') +
      fill(colour, chart),
  ),
  deptManagerAltIcon: solid(
    indentedMarkup,
    box(40.98, 34.5),
    path(block(11.5, 0.5, 18, 11, 2.5)) +
      path('M19.2 11h2.6v5h14.5v5h-2.6v-2.4H7.3V21H4.7v-5h14.5z') +
      [0.4, 14.9, 29.4].map((x) => path(block(x, 21.5, 11.2, 12.5, 2))).join(''),
    '#00ff67',
  ),
  deptUserLocationsIcon: solid(indentedMarkup, box(43.14, 32.66), chart, '#00ff67'),

  createIncidentIcon: solid(markup, box(27.34, 26.22), path(pentagon(13.67, 14.3, 14.2, 3) + plus(13.67, 14.4, 13, 3.4)), '#45ff00'),
  createGroupIcon: solid(uriOwnLine, box(36.78, 37.79), path(shoulders + head + plus(18.39, 11.3, 13.6, 4)), '#45ff00'),
  createGroupAltIcon: solid(
    uriOwnLine,
    box(44, 31.22),
    path(disc(15, 9.2, 9.1) + plus(15, 9.2, 11, 3.2)) +
      path('M.5 31v-3c0-5 6-7.6 14.5-7.6S29.5 23 29.5 28v3z') +
      move('translate(29.4 8.2)', path(companion)),
    '#45ff00',
  ),
  manageGroupIcon: solid(uriOwnLine, box(36.78, 37.79), path(shoulders + head + cog(18.39, 11.3, 8.4) + disc(18.39, 11.3, 2.9)), '#45ff00'),
  manageGroupAltIcon: solid(
    uriOwnLine,
    box(38.82, 40.44),
    path(person(13.3, 13, 1.65)) + move('translate(24 17.4)', path(companion)) + path(cog(29.8, 8.4, 8.3) + disc(29.8, 8.4, 2.8)),
    '#45ff00',
  ),
  leaveGroupIcon: icon(
    uriOwnLine,
    box(12.76, 10.13),
    ['#ffffff'],
    (colour) =>
      stroke(
        colour,
        1.1,
        path('M4 5.5C2 5.8.6 6.6.6 7.5c0 1.2 2 2.1 4.5 2.1s4.5-.9 4.5-2.1c0-.5-.3-.9-.8-1.2M5.1 7.4C5.1 4.3 6.4 2.9 9 2.9'),
      ) + fill(colour, path('M8.7.3l3.8 2.6-3.8 2.6z')),
  ),
  joinGroupIcon: icon(
    uriOwnLine,
    box(8.89, 10.91),
    ['#ffffff'],
    (colour) =>
      stroke(colour, 1, path('M2.6 6.6C1.4 7 .6 7.7.6 8.4c0 1.1 1.7 2 3.9 2s3.9-.9 3.9-2c0-.7-.8-1.4-2-1.8M.7.8c2.5 0 3.8 1.2 3.8 3.8')) +
      fill(colour, path('M2.1 4.7h4.8L4.5 8.5z')),
  ),
  archiveGroupIcon: solid(
    uriUnindented,
    box(46, 46),
    path(frame(2, 2, 42, 42, 4, 5)) + path(ring(20, 23, 7.5, 2.8)) + path(disc(20, 23, 2)) + spokes + path(block(34, 16, 4, 14, 1.5)),
    CYAN,
  ),
  cloneGroupToIncidentsIcon: icon(
    markup,
    box(46, 46),
    [],
    () =>
      move('translate(11.4 11.4) scale(1.9)', incident) +
      fill(CYAN, path(disc(28.5, 29.5, 5))) +
      stroke(QM_GREEN, 3.6, path('M3 17C3 8.5 8 4 15 5')) +
      fill(QM_GREEN, path('M13.5 0l9 7.5-10.5 4.5z')),
  ),
  cloneIncidentIcon: icon(
    indentedMarkup,
    box(24.55, 19.71),
    [GOLD],
    (colour) =>
      move('translate(0 1.6)', fill(colour, incidentFrame, smallStar)) + stroke(colour, 1.7, path('M11.6 2.4L15 .9l8.6 6.3-3.3 10.1h-1.5')),
  ),
  inviteIcon: single(indentedMarkup, 35, 34.96, glyphs.emailOpen, QM_LIGHT_GREEN),
};
