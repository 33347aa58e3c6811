/*
 * Computes where each view lies within its parent, using Yoga. A Place with a Yoga node is kept
 * for each tag from one commit to the next; `update` carries over only what differs, and `settle`
 * collects the views whose box has changed. Places that have lost their parent wait in `gone`
 * until the tree is complete, since another parent may still take them.
 */
import isEqual from 'lodash/isEqual';
import memoize from 'lodash/memoize';
import { Direction, Errata, loadYoga, MeasureMode, type Node } from 'yoga-layout/load';
import type { Device } from '../device';
import { applyStyle } from './style';
import { measureText } from './text';
import { isField, isText, type View } from './tree';

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * Called without arguments, it finds the same key each time, so Yoga is loaded once and its
 * promise shared.
 */
export const loadLayoutEngine = memoize(loadYoga);
export type LayoutEngine = Awaited<ReturnType<typeof loadYoga>>;

const LINE_OF_FIELD = 24;
const SPINNER = 36;

/** Where a view lies in the one around it. */
interface Place {
  node: Node;
  view?: View;
  children: Place[];
  parent?: Place;
  box?: Box;
}

/** Gives each view its place, with React Native's own layout engine. What has not changed is not computed again. */
export const createLayout = (yoga: LayoutEngine, device: Device) => {
  const config = yoga.Config.create();
  config.setErrata(Errata.All);
  config.setPointScaleFactor(device.window.scale);
  const places = new Map<number, Place>();

  const measure = (view: View, width: number, mode: MeasureMode) => {
    if (isText(view)) return measureText(view, width, mode);
    if (isField(view)) return { width: mode === MeasureMode.Undefined ? 0 : width, height: LINE_OF_FIELD };
    return { width: SPINNER, height: SPINNER };
  };
  /** The system draws these as a whole. */
  const isMeasured = (view: View) => isText(view) || isField(view) || view.kind === 'AndroidProgressBar';
  // Yoga allows no children under a node that measures itself, so views inside a text get no box
  // of their own.
  const childrenOf = (view: View) => (isMeasured(view) || view.kind.startsWith('RNSVG') ? [] : view.children);

  const createPlace = (view: View) => {
    const place: Place = { node: yoga.Node.create(config), children: [] };
    // The view is read from the place when Yoga asks, not captured here, because a later clone
    // takes its position under the same tag.
    if (isMeasured(view)) place.node.setMeasureFunc((width, mode) => measure(place.view!, width, mode));
    places.set(view.tag, place);
    return place;
  };

  const restyle = (node: Node, { kind, props }: View) => {
    // Starting from an empty node lets a property that the app has dropped fall back to its
    // default. Yoga's nodes are not garbage collected, hence the `free` below.
    const fresh = yoga.Node.create(config);
    applyStyle(fresh, props, device.isRightToLeft());
    if (kind === 'RNCSafeAreaView') {
      const { top, right, bottom, left } = device.insets;
      applyStyle(fresh, { paddingTop: top, paddingRight: right, paddingBottom: bottom, paddingLeft: left }, false);
    }
    node.copyStyle(fresh);
    fresh.free();
  };

  const free = (place: Place) => {
    place.children.forEach(free);
    if (place.view) places.delete(place.view.tag);
    place.node.free();
  };
  const leave = (place: Place) => {
    const siblings = place.parent?.children;
    if (!siblings) return;
    place.parent!.node.removeChild(place.node);
    siblings.splice(siblings.indexOf(place), 1);
    place.parent = undefined;
  };

  // With the same children in the same order nothing is touched, and Yoga can keep its results.
  // Otherwise all are taken out and put in again, since Yoga refuses a child that still has an
  // owner; one that comes from another parent leaves that first.
  const fill = (place: Place, children: View[]) => {
    const wanted = children.map(update);
    if (isEqualList(wanted, place.children)) return;
    const before = [...place.children];
    before.forEach(leave);
    wanted.forEach((child, index) => {
      leave(child);
      place.node.insertChild(child.node, index);
      child.parent = place;
      place.children.push(child);
    });
    for (const child of before) if (!child.parent) gone.add(child);
  };
  const gone = new Set<Place>();

  const update = (view: View): Place => {
    const place = places.get(view.tag) ?? createPlace(view);
    const { view: known } = place;
    // An identical object means that nothing below has changed either, so the whole branch is
    // skipped.
    if (known === view) return place;
    place.view = view;
    if (known?.props !== view.props) restyle(place.node, view);
    // The content of a text lies in its children, which Yoga does not see; without this it would
    // keep the old size.
    if (isMeasured(view)) place.node.markDirty();
    fill(place, childrenOf(view));
    return place;
  };

  const root: Place = { node: yoga.Node.create(config), children: [] };

  /** The views that have got another place. */
  const settle = (parent: Place): View[] =>
    parent.children.flatMap((place) => {
      // Yoga marks the nodes it has laid out anew. Without the mark, nothing below is looked at.
      if (!place.node.hasNewLayout()) return [];
      place.node.markLayoutSeen();
      const { left: x, top: y, width, height } = place.node.getComputedLayout();
      const box = { x, y, width, height };
      const isMoved = !isEqual(box, place.box);
      place.box = box;
      return [...(isMoved ? [place.view!] : []), ...settle(place)];
    });

  return {
    boxOf: (view: View) => places.get(view.tag)?.box,
    restyle: (view: View) => restyle(places.get(view.tag)!.node, view),
    layOut(views: View[]) {
      const { width, height } = device.window;
      fill(root, views);
      root.node.setWidth(width);
      root.node.setHeight(height);
      root.node.calculateLayout(width, height, device.isRightToLeft() ? Direction.RTL : Direction.LTR);
      // Only now is it certain that nobody has taken the place in. Freeing it earlier would leave
      // a moved view with a dead node.
      for (const place of gone) if (!place.parent) free(place);
      gone.clear();
      return settle(root);
    },
  };
};
export type Layout = ReturnType<typeof createLayout>;

const isEqualList = (some: Place[], others: Place[]) => some.length === others.length && some.every((one, index) => one === others[index]);
