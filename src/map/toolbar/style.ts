/*
 * Offers dialogs for the colours, line style, text size and grid of drawings and carries out what
 * is chosen in them. A choice can go two ways: into the toolbar's state and to the page with
 * `toolbar.call`, for drawings still to come, or through `change`, which takes pairs of a page
 * command and the properties it sets, for a drawing that is selected. Line styles from the slider
 * pass through one debounced function, which all toolbars share together with the id it last heard
 * of.
 */
import debounce from 'lodash/debounce';
import { kindOf } from '../../data/drawings/kinds';
import type { LineStyleValue } from '../../data/drawings/lineStyle';
import { closestLegacyLineThickness, LEGACY_THICKNESS } from '../../data/drawings/lineThickness';
import { MapCommands } from '../../data/drawings/mapCommands';
import { GRID_ORIGIN } from '../../data/drawings/mapStyle';
import { TEXT_SIZES } from '../../data/drawings/pageContract';
import { ServiceRegistry } from '../../data/services';
import type { ModalCategory } from '../../data/view/modalMetadata';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { lineSamples } from '../../icons/lineSamples';
import { dispatch } from '../../store/access';
import { isInteger, withinRange } from '../../ui/validators';
import { change, takeHeldStyle } from './editing';
import { isChangeable } from './permissions';
import { rightsOf, selectionOf } from './selection';
import { hideToolbarMenus, type Toolbar } from './toolbar';

/**
 * Drawings keep 'FF0000' where the toolbar's state keeps '#FF0000'. A missing colour becomes an
 * empty string.
 */
const digits = (colour = '') => colour.replace('#', '');

/** For the next drawings, and for what is selected. */
export const toggleColorPalette = (toolbar: Toolbar) => {
  hideToolbarMenus(toolbar);
  // Has to come before the state is read: it puts the look of the held drawing there, and the
  // dialog opens with those colours.
  takeHeldStyle(toolbar);
  const { penColor, fillColor } = toolbar.state();
  // A dialog that gives back no fill leaves the one that was read on opening.
  const onColor = ({ color: pen, fillColor: area = fillColor }: { color: string; fillColor?: string }) => {
    toolbar.set({ penColor: pen, fillColor: area });
    toolbar.call('setColor', pen);
    toolbar.call('setFillColor', area);
    const [color, fill] = [digits(pen), digits(area)];
    // Read when a colour is chosen, not when the dialog opens, so a drawing that was locked in
    // between is left out.
    const changed = selectionOf(toolbar).filter(isChangeable);
    change(
      toolbar,
      changed.map((feature) => {
        // What has ends encloses nothing.
        const colours = kindOf(feature.properties.type)?.fields.includes('lineEnd') ? { color } : { color, fill };
        return [MapCommands.UpdateColor(feature.id, colours), colours];
      }),
    );
  };
  dispatch(showModal({ type: 'color', color: penColor, fillColor, showFill: true, showAlpha: true, onColor }));
};

/** The property that each part of the style is kept under. */
type LineProperties = { lineStart: number; lineEnd: number; lineWidth: number };
/** What the style is for: the drawing that was selected when it was chosen. */
type Restyled = { id: string; hasEndings: boolean } | undefined;

/**
 * Fixes the target of a style as an id, so that a later tap elsewhere cannot redirect it. Without
 * the right to restyle there is no target, and the style then counts for the next drawings alone.
 */
const restyled = (toolbar: Toolbar): Restyled => {
  const { canSetLineStyle, canSetLineEndings } = rightsOf(toolbar);
  return canSetLineStyle ? { id: toolbar.state().selection[0].id, hasEndings: canSetLineEndings } : undefined;
};

const restyle = (toolbar: Toolbar, feature: Restyled, { lineWidth, lineEnd, lineStart }: LineProperties) => {
  if (!feature) return;
  // A drawing without ends gets the width alone, so no end properties are stored with it.
  const style = feature.hasEndings ? { lineWidth, lineEnd, lineStart } : { lineWidth };
  change(toolbar, [[MapCommands.UpdateLineStyle(feature.id, style), style]]);
};

/**
 * Tells the page only what differs from the state. With width 4 and both ends at 1, a style of
 * width 8 and the same ends makes one call, `setLineWidthSize`. Parts that are left out stay as
 * they are.
 */
const setLine = (toolbar: Toolbar, style: Partial<LineProperties>) => {
  const { lineEnd, lineStart, lineWidth } = toolbar.state();
  if (style.lineEnd !== undefined && style.lineEnd !== lineEnd) toolbar.call('setLineEndType', style.lineEnd);
  if (style.lineStart !== undefined && style.lineStart !== lineStart) toolbar.call('setLineStartType', style.lineStart);
  if (style.lineWidth !== undefined && style.lineWidth !== lineWidth) toolbar.call('setLineWidthSize', style.lineWidth);
  toolbar.set(style);
};

const applyLineStyle = (toolbar: Toolbar, feature: Restyled, { start, end, thickness }: LineStyleValue) => {
  const style = { lineStart: start, lineEnd: end, lineWidth: thickness };
  setLine(toolbar, style);
  restyle(toolbar, feature, style);
};
/**
 * Runs 300 ms after the last call, with the arguments of that call; the steps before it are
 * dropped.
 */
const applySoon = debounce(applyLineStyle, 300);
/**
 * The drawing of the latest report, or undefined if that one was for the next drawings only.
 */
let reportedFor: string | undefined;

/** The panel tells of every step of its slider. */
export const handleLineStyleUpdate = (toolbar: Toolbar, style: LineStyleValue) => {
  const feature = restyled(toolbar);
  // A waiting style for another drawing is applied now. Otherwise the new call would replace its
  // arguments, and that drawing would never get its last step.
  if (feature?.id !== reportedFor) applySoon.flush();
  reportedFor = feature?.id;
  applySoon(toolbar, feature, style);
};

/**
 * The place in each list is the ending less one: plain, arrow, dot. A width has no endings and
 * needs just the first.
 */
const SAMPLES: Record<string, string[]> = {
  lineWidth: ['lineWidthIcon'],
  lineStart: ['lineWidthIcon', 'lineStartArrow', 'lineStartDot'],
  lineEnd: ['lineWidthIcon', 'lineEndArrow', 'lineEndDot'],
};
const LEVELS = ['Lite', 'Normal', 'Bold'];

/** A line of one of the three old widths, or one of its ends. */
export const getIconForTool = (modifier: string | undefined, level: number, category: string, value: number, colour: string) => {
  // For the category that is the modifier, the value is itself the width; for an end, the value
  // picks the ending and the level gives the width. With modifier 'lineWidth', category 'lineEnd',
  // value 2 and level 3 the name is 'lineEndArrowBold'.
  const [ending, width] = category === modifier ? [1, value] : [value, level];
  const name = `${SAMPLES[category][ending - 1]}${LEVELS[width - 1]}` as 'lineWidthIconLite';
  return lineSamples[name](colour);
};

const CHOICES = [1, 2, 3].map((value) => ({ value }));

/** For servers that know three widths. Each choice counts for the next drawings, and all together for the selected one. */
const openLegacyLineStyle = (toolbar: Toolbar, hasEndings: boolean) => {
  hideToolbarMenus(toolbar);
  // Taken on opening, so completing the dialog restyles this drawing whatever is selected by then.
  const feature = restyled(toolbar);
  const { lineStart, lineEnd, lineWidth } = toolbar.state();
  // The state may hold a width between the three old ones; the dialog marks the nearest.
  const level = Number(closestLegacyLineThickness(lineWidth));
  const category = (key: string, label: string, value: number): ModalCategory => ({ key, label: i18n.t(label), value, children: CHOICES });
  dispatch(
    showModal({
      type: 'multiCategorySelect',
      label: i18n.t('wb:lineStyle'),
      modifier: 'lineWidth',
      dynamicIcons: true,
      getIcon: getIconForTool,
      showPreview: true,
      previewSettings: { images: hasEndings ? ['lineStart', 'lineWidth', 'lineEnd'] : ['lineWidth', 'lineWidth', 'lineWidth'] },
      children: [
        hasEndings && category('lineStart', 'wb:lineStart', lineStart),
        category('lineWidth', 'wb:lineThickness', level),
        hasEndings && category('lineEnd', 'wb:lineEnd', lineEnd),
      ],
      // A width comes as 1 to 3 and is turned into a thickness; the ends are kept as the numbers
      // they are.
      onSelect: (key, value) => setLine(toolbar, { [key]: key === 'lineWidth' ? LEGACY_THICKNESS[value] : value }),
      // The choices have gathered in the state by now. A width that was not chosen anew goes out
      // as it was, not rounded to one of the three.
      onComplete: () => restyle(toolbar, feature, toolbar.state()),
    }),
  );
};

export const toggleLineStylePalette = (toolbar: Toolbar, hasEndings: boolean) => {
  // Both palettes start from the state, so the look of the held drawing must be there first.
  takeHeldStyle(toolbar);
  if (!ServiceRegistry.Capabilities.hasNumericLineThicknessCapability()) return openLegacyLineStyle(toolbar, hasEndings);
  toolbar.set({ lineStylePalette: !toolbar.state().lineStylePalette });
};

/**
 * Changes the first selected drawing if that is allowed, and in either case the size for the next
 * ones.
 */
export const setTextSize = (toolbar: Toolbar, textSize: number) => {
  if (rightsOf(toolbar).canSetTextSize) {
    const [{ id }] = toolbar.state().selection;
    change(toolbar, [[MapCommands.UpdateTextSize(id, { textSize }), { textSize }]]);
  }
  toolbar.set({ textSize });
  toolbar.call('setTextSize', textSize);
  return true;
};

export const handleTextSize = (toolbar: Toolbar) => {
  // A size of 0 or none at all falls back to that of the next drawings.
  const value = selectionOf(toolbar)[0]?.properties.textSize || toolbar.state().textSize;
  // Sizes count from 1: the first entry of `TEXT_SIZES` is size 1.
  const options = TEXT_SIZES.map((fontSize, index) => ({
    text: i18n.t('wb:alphabetSample'),
    value: index + 1,
    radio: true,
    fontSize,
    fontWeight: 'bold' as const,
    onSelect: () => setTextSize(toolbar, index + 1),
  }));
  dispatch(showModal({ type: 'select', label: i18n.t('wb:textSize'), value, options }));
};

/** For the selected grid, else for the next ones. */
export const updateGridSize = (toolbar: Toolbar) => {
  // Kept for `onSubmit`, so the answer goes to the grid that was selected on opening. Its size
  // then leaves that of the next grids alone.
  const [grid] = rightsOf(toolbar).isGrid ? selectionOf(toolbar) : [];
  const onSubmit = (text: string) => {
    // Nothing is checked here; whole numbers from 1 to 255 are the business of the validators
    // handed to the dialog.
    const gridSize = Number(text);
    if (grid) {
      const size = { 'grid-size': gridSize };
      change(toolbar, [[MapCommands.UpdateGridSize(grid.id, size), size]]);
      return true;
    }
    toolbar.set({ gridSize });
    toolbar.call('setGridSize', gridSize);
    return true;
  };
  const value = grid?.properties['grid-size'] || toolbar.state().gridSize;
  const validators = [isInteger, withinRange(1, 255)];
  dispatch(showModal({ type: 'input', label: i18n.t('wb:gridSize'), keyboard: 'numeric', clearText: true, value, validators, onSubmit }));
};

const ORIGINS = {
  'wb:gridOriginTopLeft': GRID_ORIGIN.topLeft,
  'wb:gridOriginTopRight': GRID_ORIGIN.topRight,
  'wb:gridOriginBottomLeft': GRID_ORIGIN.bottomLeft,
  'wb:gridOriginBottomRight': GRID_ORIGIN.bottomRight,
};

/**
 * Changes the given grid only; the toolbar keeps no origin for the next ones.
 */
export const handleGridOrigin = (toolbar: Toolbar, gridOrigin: string, id: string) => {
  change(toolbar, [[MapCommands.UpdateGridOrigin(id, { gridOrigin }), { gridOrigin }]]);
  return true;
};

export const updateGridOrigin = (toolbar: Toolbar) => {
  // Needs a selected grid, since an empty selection cannot be taken apart here.
  const [{ id, properties }] = selectionOf(toolbar);
  const options = Object.entries(ORIGINS).map(([key, value]) => ({
    text: i18n.t(key),
    value,
    radio: true,
    onSelect: () => handleGridOrigin(toolbar, value, id),
  }));
  dispatch(showModal({ type: 'select', label: i18n.t('wb:gridOriginSet'), value: properties.gridOrigin ?? GRID_ORIGIN.topLeft, options }));
};
