import { frame, ring } from './shapes';
import { box, indentedMarkup, move, path, solid } from './svg';

/** What the tools of maps and whiteboards draw. */
export const drawingToolIcons = {
  freehand: solid(
    indentedMarkup,
    box(29.66, 10.48),
    path(
      'M1 7.8C3.5 3 5.8.8 8 .8c5 0 2.3 6.8 5.7 6.8 3 0 3.3-5.4 7-5.4 3.3 0 3 3.8 5 3.8 1 0 1.7-.6 2.5-1.6l1.4 1.4C28.4 7.2 27.2 8 25.7 8c-4 0-3.5-3.8-5-3.8-2.2 0-2.5 5.4-7 5.4C7.8 9.6 10 2.8 8 2.8c-1.3 0-3 2-5.2 6z',
    ),
    '#fff',
  ),
  line: solid(
    indentedMarkup,
    box(17.53, 17.53),
    move('rotate(-45 8.765 8.765)', '<rect x="-2.63" y="7.765" width="22.79" height="2"/>'),
    '#fff',
  ),
  polygon: solid(
    indentedMarkup,
    box(26.12, 24.45),
    path('M9 0l17.12 7.5-4.5 16.95L4.8 21 0 9.2zM9.3 2.3L2.4 10l3.9 9.3 13.9 2.8 3.5-13.5z'),
    '#fff',
  ),
  rectangle: solid(indentedMarkup, box(26.63, 14.9), path(frame(0, 0, 26.63, 14.9, 2)), '#fff'),
  circle: solid(indentedMarkup, box(21.03, 21.03), path(ring(10.515, 10.515, 10.515, 2)), '#fff'),
  text: solid(
    indentedMarkup,
    box(20.36, 23.22),
    path('M9.79 0h10.57v2h-4.285v19.22h4.285v2H9.79v-2h4.285V2H9.79z') + path('M0 6.5h10.5v2.5H6.6v10H3.9V9H0z'),
    '#fff',
  ),
};
