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
    hold(view);
    send(view, 'topScroll', payload(view));
    return true;
  };

  /** The first row in view of each list that keeps its place, and where it lay. */
  const held = new Map<number, { row: View; top: number }>();
  const hold = (view: View) => {
    if (!view.props.maintainVisibleContentPosition) return;
    const rows = view.children[0].children.flatMap((row) => ({ row, ...layout.boxOf(row)! }));
    const first = rows.find(({ y, height }) => y + height > scrolled(view).y) ?? rows.at(-1);
    if (first) held.set(view.tag, { row: first.row, top: first.y });
  };
  /** What has come or gone above takes the list along, unless it shows its start and wants to. */
  const keepPlace = (view: View) => {
    const { row, top } = held.get(view.tag) ?? {};
    const moved = row ? (layout.boxOf(row)?.y ?? top!) - top! : 0;
    const { x, y } = scrolled(view);
    const staysAtStart = moved !== 0 && y <= (view.props.maintainVisibleContentPosition?.autoscrollToTopThreshold ?? -1);
    scrollTo(view, { x, y: staysAtStart ? 0 : y + moved });
    hold(view);
  };

  return {
    isList,
    scrolled,
    scrollTo,
    /** Content that has become shorter takes its list along, too. */
    settle: (view: View) => isList(view) && keepPlace(view),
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
