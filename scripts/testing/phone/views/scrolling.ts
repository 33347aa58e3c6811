import type { Layout } from './layout';
import type { Point } from './touch';
import type { View } from './tree';

const START: Point = { x: 0, y: 0 };
const within = (value: number, most: number) => Math.min(Math.max(value, 0), Math.max(most, 0));

/** How far each list is scrolled. The system keeps it, and tells the app of each change. */
export const createScrolling = (layout: Layout, send: (view: View, event: string, payload: object) => void) => {
  const offsets = new Map<number, Point>();
  const isList = ({ kind }: View) => /ScrollView$/.test(kind);
  const scrolled = ({ tag }: View) => offsets.get(tag) ?? START;

  const payload = (view: View) => {
    const [{ width = 0, height = 0 } = {}, content = { width: 0, height: 0 }] = [layout.boxOf(view), layout.boxOf(view.children[0])];
    return {
      contentOffset: scrolled(view),
      contentSize: { width: content.width, height: content.height },
      layoutMeasurement: { width, height },
      contentInset: { top: 0, right: 0, bottom: 0, left: 0 },
      zoomScale: 1,
      velocity: START,
      responderIgnoreScroll: true,
    };
  };
  const scrollTo = (view: View, { x, y }: Point) => {
    const { contentSize, layoutMeasurement } = payload(view);
    const before = scrolled(view);
    const after = {
      x: within(x, contentSize.width - layoutMeasurement.width),
      y: within(y, contentSize.height - layoutMeasurement.height),
    };
    if (after.x === before.x && after.y === before.y) return false;
    offsets.set(view.tag, after);
    send(view, 'topScroll', payload(view));
    return true;
  };

  return {
    isList,
    scrolled,
    scrollTo,
    /** Content that has become shorter takes its list along. */
    settle: (view: View) => isList(view) && scrollTo(view, scrolled(view)),
    /** By a finger, which also tells where it begins and where the list comes to rest. False when it cannot go further. */
    drag(view: View, to: Point) {
      send(view, 'topScrollBeginDrag', payload(view));
      const hasMoved = scrollTo(view, to);
      send(view, 'topScrollEndDrag', payload(view));
      send(view, 'topMomentumScrollBegin', payload(view));
      send(view, 'topMomentumScrollEnd', payload(view));
      return hasMoved;
    },
    commands: {
      scrollTo: (view: View, x: number, y: number) => scrollTo(view, { x, y }),
      scrollToEnd: (view: View) => scrollTo(view, view.kind.includes('Horizontal') ? { x: Infinity, y: 0 } : { x: 0, y: Infinity }),
      flashScrollIndicators: () => {},
    },
  };
};
export type Scrolling = ReturnType<typeof createScrolling>;
