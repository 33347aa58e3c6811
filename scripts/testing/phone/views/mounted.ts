import type { Foreign } from '../engine';
import type { Box } from './layout';
import type { View } from './tree';

/** A view that the system really has, with its place in the one above it, and those within from the back to the front. */
export interface Mounted {
  view: View;
  box: Box;
  children: Mounted[];
}

const LISTENERS = /^on(Pointer|Touch|Click|Responder|StartShould|MoveShould)/;
const isVisible = (color: unknown) => typeof color === 'number' && color >>> 24 !== 0;

/** It keeps what is inside together: the order of that counts only there. As in ViewShadowNode.cpp. */
const isClosed = ({ kind, props }: View) =>
  kind !== 'RCTView' ||
  props.collapsable === false ||
  props.pointerEvents === 'none' ||
  props.pointerEvents === 'box-only' ||
  Boolean(props.nativeID || props.accessible || props.transform?.length || props.filter?.length || props.elevation) ||
  (props.opacity ?? 1) !== 1 ||
  (typeof props.zIndex === 'number' && props.position !== 'static') ||
  props.display === 'none' ||
  /hidden|scroll/.test(props.overflow ?? '') ||
  Object.keys(props).some((name) => LISTENERS.test(name) && props[name]) ||
  isVisible(props.shadowColor) ||
  (props.importantForAccessibility ?? 'auto') !== 'auto' ||
  Boolean(props.removeClippedSubviews || props.accessibilityElementsHidden || props.accessibilityViewIsModal);

const hasBorder = (props: Foreign) => Object.keys(props).some((name) => /^border\w*Width$/.test(name) && props[name]);

/** It is more than a place for others. */
const isReal = (view: View) =>
  isClosed(view) || isVisible(view.props.backgroundColor) || hasBorder(view.props) || Boolean(view.props.testID || view.props.focusable);

/**
 * What the system mounts: views that only lay out others are left out, and what they hold stands among all that is around them, where its
 * `zIndex` counts.
 */
export const mount = (views: View[], boxOf: (view: View) => Box | undefined): Mounted[] => {
  const slice = (children: View[], x: number, y: number): Mounted[] =>
    children.flatMap((view) => {
      const box = boxOf(view);
      if (!box) return [];
      const place = { ...box, x: box.x + x, y: box.y + y };
      const isOpen = !isClosed(view);
      const own = isReal(view) ? [{ view, box: place, children: isOpen ? [] : mount(view.children, boxOf) }] : [];
      return [...own, ...(isOpen ? slice(view.children, place.x, place.y) : [])];
    });
  const order = ({ view: { props } }: Mounted) => (props.position === 'static' ? 0 : (props.zIndex ?? 0));
  return slice(views, 0, 0).sort((one, other) => order(one) - order(other));
};

/** The views around one, from the outside. When they change, the system takes it out of the window and puts it back. */
export const aroundIn = (mounted: Mounted[], tag: number): number[] | undefined => {
  for (const { view, children } of mounted) {
    if (view.tag === tag) return [];
    const inner = aroundIn(children, tag);
    if (inner) return [view.tag, ...inner];
  }
  return undefined;
};
