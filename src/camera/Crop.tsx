/*
 * Lets a picture be cropped by dragging its four corners or moving them with the arrow keys. The
 * visible frame is kept as margins in state, while a ref holds the distance from finished
 * gestures, to which a running gesture adds its own. Each movement passes through the same limit
 * before it becomes a margin, and the end of a gesture writes the distance back to the ref. A
 * parent reads or resets the result through the ref handle; the picture itself is not changed
 * here.
 */
import { useImperativeHandle, useRef, useState, type ReactNode, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View, type GestureResponderEvent, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { QM_LIGHT_GREEN } from '../core/colors';
import { isRightToLeft } from '../platform/direction';
import type { Size } from '../platform/pictures';
import { cover } from '../ui/styles';

/** What is cut off on each side, in shares of the picture. */
type Margins = { left: number; top: number; right: number; bottom: number };
type Side = keyof Margins;

/**
 * Also the value after a reset. It is shared, so margins are replaced by new objects and not
 * written into.
 */
const NOTHING: Margins = { left: 0, top: 0, right: 0, bottom: 0 };
const OPPOSITE: Record<Side, Side> = { left: 'right', right: 'left', top: 'bottom', bottom: 'top' };

/** Around the picture, where half of each corner's handle lies. */
export const CROP_EDGE = 20;
/** At least this much stays, in points. */
const LEAST = 110;
/**
 * The area that takes the touch; the dot drawn in its middle is only 20 wide.
 */
const HANDLE = 44;

const CORNERS = [
  { x: 'left', y: 'top', name: 'wb:gridOriginTopLeft' },
  { x: 'right', y: 'top', name: 'wb:gridOriginTopRight' },
  { x: 'left', y: 'bottom', name: 'wb:gridOriginBottomLeft' },
  { x: 'right', y: 'bottom', name: 'wb:gridOriginBottomRight' },
] as const;
type Corner = (typeof CORNERS)[number];

/**
 * Steps in points as [dx, dy], the same units and signs as a drag.
 */
const KEYS: Record<string, [number, number]> = { ArrowLeft: [-10, 0], ArrowRight: [10, 0], ArrowUp: [0, -10], ArrowDown: [0, 10] };

/** A picture is never mirrored, whatever is the direction of the texts. */
const place = ({ x, y }: Corner, margins: Margins, { width, height }: Size): ViewStyle => {
  // Start and end swap sides in right-to-left layouts, so the left corner takes "end" there and
  // stays physically on the left.
  const horizontal = (x === 'left') === isRightToLeft() ? 'end' : 'start';
  // 20 - 44 / 2 = -2, which puts the middle of a handle exactly on the corner of the uncropped
  // picture.
  const toEdge = CROP_EDGE - HANDLE / 2;
  return { [horizontal]: margins[x] * width + toEdge, [y]: margins[y] * height + toEdge };
};

export type CropHandle = { getPosition: () => Margins; resetPosition: () => void };

type Properties = { ref?: Ref<CropHandle>; size: Size; children: ReactNode };

/** A frame over a picture whose corners are drawn to what is to be left of it. */
export const Crop = ({ ref, size, children }: Properties) => {
  const { t } = useTranslation();
  const [margins, setMargins] = useState(NOTHING);
  /** How far the finger went, also where the frame did not follow. */
  const reach = useRef(NOTHING);
  const start = useRef({ pageX: 0, pageY: 0 });
  // Without a dependency list the handle is made again after each render, so getPosition returns
  // the margins now shown.
  useImperativeHandle(ref, () => ({
    getPosition: () => margins,
    resetPosition: () => {
      // Both have to be cleared. With the old distance left in the ref, the next drag would start
      // from the frame before the reset.
      reach.current = NOTHING;
      setMargins(NOTHING);
    },
  }));

  // A margin grows inwards, so a right or bottom corner counts the movement with the opposite
  // sign. On a picture 400 wide, dragging the right corner by -40 adds 0.1 to the right margin.
  const reachOf = ({ x, y }: Corner, dx: number, dy: number) => ({
    [x]: reach.current[x] + (x === 'left' ? dx : -dx) / size.width,
    [y]: reach.current[y] + (y === 'top' ? dy : -dy) / size.height,
  });
  const limit = (side: Side, wanted: number) => {
    const length = side === 'left' || side === 'right' ? size.width : size.height;
    // On a width of 400 with 0.2 cut off on the other side, at most 1 - 0.275 - 0.2 = 0.525 can
    // go. Where the side is shorter than LEAST the bound is negative, and the outer maximum keeps
    // the margin at 0.
    return Math.max(0, Math.min(wanted, 1 - LEAST / length - margins[OPPOSITE[side]]));
  };
  // The distance is counted from the start of the gesture, so the ref must stay as it is until the
  // end; adding at each movement would count the same way several times.
  const move = (corner: Corner, dx: number, dy: number) => {
    const { [corner.x]: x, [corner.y]: y } = reachOf(corner, dx, dy);
    setMargins({ ...margins, [corner.x]: limit(corner.x, x), [corner.y]: limit(corner.y, y) });
  };
  const end = (corner: Corner, dx: number, dy: number) => {
    reach.current = { ...reach.current, ...reachOf(corner, dx, dy) };
  };

  const dragged =
    (corner: Corner, work: typeof move) =>
    ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) =>
      work(corner, pageX - start.current.pageX, pageY - start.current.pageY);
  const drag = (corner: Corner) => ({
    onStartShouldSetResponder: () => true,
    // Refuses to hand the gesture to a parent such as a scroll view. If the system takes it all
    // the same, the terminate handler ends it like a release.
    onResponderTerminationRequest: () => false,
    onResponderGrant: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
      // Page coordinates do not depend on the handle, which moves under the finger.
      start.current = { pageX, pageY };
    },
    onResponderMove: dragged(corner, move),
    onResponderRelease: dragged(corner, end),
    onResponderTerminate: dragged(corner, end),
  });
  const keyboard = (corner: Corner) => ({
    tabIndex: 0 as const,
    onKeyDown: ({ key, preventDefault }: { key: string; preventDefault: () => void }) => {
      const way = KEYS[key];
      if (!way) return;
      preventDefault();
      // The frame moves before the step is stored, since both add it to the ref: in the other
      // order one key press would count twice.
      move(corner, ...way);
      end(corner, ...way);
    },
  });

  const [width, height] = [size.width + 2 * CROP_EDGE, size.height + 2 * CROP_EDGE];
  const left = CROP_EDGE + margins.left * size.width;
  const top = CROP_EDGE + margins.top * size.height;
  // For 400 by 300 with 0.1 cut off left, 0.2 right and 0.5 below, this is M60 20h280v150H60z.
  // Placed inside the outer rectangle under the even-odd rule, it becomes the hole in the dark
  // layer.
  const kept = `M${left} ${top}h${(1 - margins.left - margins.right) * size.width}v${(1 - margins.top - margins.bottom) * size.height}H${left}z`;
  return (
    <View style={{ width, height, padding: CROP_EDGE }}>
      {children}
      <Svg width={width} height={height} style={cover} pointerEvents="none">
        <Path d={`M0 0H${width}V${height}H0z${kept}`} fillRule="evenodd" fill="rgba(0,0,0,0.65)" />
        <Path d={kept} fill="none" stroke={QM_LIGHT_GREEN} strokeWidth={2} />
      </Svg>
      {CORNERS.map((corner) => (
        <View
          key={corner.name}
          role="button"
          aria-label={t(corner.name)}
          {...drag(corner)}
          {...keyboard(corner)}
          style={[styles.handle, place(corner, margins, size)]}
        >
          <View style={styles.dot} />
        </View>
      ))}
    </View>
  );
};

const styles = StyleSheet.create({
  handle: { position: 'absolute', alignItems: 'center', justifyContent: 'center', width: HANDLE, height: HANDLE },
  dot: { width: 20, height: 20, borderRadius: 10, borderWidth: 2, borderColor: '#000', backgroundColor: QM_LIGHT_GREEN },
});
