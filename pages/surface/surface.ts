/*
 * Builds one OpenLayers map and joins the scene, the picture, the live layer and the hand to it.
 * The app's commands enter through `operations`, which change the scene, the pen, or the shared
 * `look` and `labels`; touches enter through the viewport and the map, and go to the hand or to
 * `listeners`. `picture`, `live` and `map` are named by functions that stand above them, so none
 * of those may run until `createSurface` has got past these constants.
 */
import lato from '@expo-google-fonts/lato/700Bold/Lato_700Bold.ttf';
import type View from 'ol/View';
import { defaults } from 'ol/interaction/defaults';
import type BaseLayer from 'ol/layer/Base';
import { LATO_LETTERS } from '../../src/platform/letters';
import { PRESENTATION_DEFAULTS, type PresentationConfig } from '../../src/data/drawings/mapPresentation';
import type { LabelSettings, PageOperations, Position } from '../../src/data/drawings/pageContract';
import { given, post } from './app';
import { frameOf } from './frame';
import { createHand, NEAR, SLIP } from './hand';
import { createLiveLayer } from './live';
import type { Look } from './markerArt';
import { createPicture } from './picture';
import { GroundFirstMap } from './places';
import { createScene } from './scene';
import { takeSnapshot } from './snapshot';
import type { Space } from './space';
import { createSprites } from './sprites';

const LONG_PRESS = 600;
const ZOOMING = 250;

/**
 * Missing or empty text gives the fallback; text that is no JSON throws.
 */
const parse = <T>(text: string | undefined, fallback: T): T => (text ? JSON.parse(text) : fallback);

/** What the map and an image that is drawn on have in common. `below` lies under everything else. */
export const createSurface = (space: Space, view: View, below: BaseLayer[]) => {
  const look: Look = { presentation: parse<PresentationConfig>(given.presentation, PRESENTATION_DEFAULTS), icons: {}, feedIcons: {} };
  const labels = { showLabels: given.showLabels ?? true, labelSettings: parse<LabelSettings>(given.labelSettings, {}) };
  const talking = { broadcaster: null as string | null };

  // The same letters as in the rest of the app, whatever the phone has.
  void new FontFace('Lato', `url(${lato})`, { weight: '700', unicodeRange: LATO_LETTERS }).load().then((font) => {
    document.fonts.add(font);
    picture.changed();
  });
  const sprites = createSprites(() => picture.changed());
  const scene = createScene(
    space,
    () => picture.changed(),
    () => live.repaint(),
  );
  // The function gathers its state at each call, so a field assigned later to `labels` or
  // `talking` counts from the next call on. A copy made once would stay as it was.
  const picture = createPicture(space, { look, sprites }, () => ({
    items: scene.items.values(),
    held: scene.held,
    look,
    labelled: new Set(),
    ...labels,
    ...talking,
  }));

  const frame = () => {
    const [width, height] = map.getSize() ?? [1, 1];
    // An image brings a view of its own.
    const shown = map.getView();
    const [center, resolution] = [(shown.getCenter() ?? [0, 0]) as Position, shown.getResolution() ?? 1];
    return frameOf(space, { center, resolution, rotation: shown.getRotation(), width, height });
  };
  const hand = createHand({
    space,
    scene,
    frame,
    clusters: picture.clusters,
    missing: picture.missing,
    miss: picture.miss,
    repaint: () => live.repaint(),
  });
  const live = createLiveLayer(space, { look, sprites }, hand.paint);

  // `GroundFirstMap` takes the first layer for the ground, so `below` has to begin with a layer
  // that has a source. Zooming by double tap is switched off in the defaults because the
  // `dblclick` handler further down does it.
  const map = new GroundFirstMap({
    target: 'ol',
    controls: [],
    layers: [...below, picture.layer, live.layer],
    view,
    interactions: defaults({ altShiftDragRotate: false, doubleClickZoom: false }),
    moveTolerance: SLIP,
  });
  map.addInteraction(hand.interaction);

  const viewport = map.getViewport()!;
  let pressing: ReturnType<typeof setTimeout>;
  /** The tap that follows a long press is none. */
  let wasLong = false;
  const listeners = { longPress: (_place: Position, _resolution: number) => {} };
  // A second finger is not primary: it clears the timer of the first and starts none, so a pinch
  // begun within 600 ms is no long press.
  viewport.addEventListener('pointerdown', (event) => {
    post({ type: 'touch' });
    wasLong = false;
    clearTimeout(pressing);
    if (!event.isPrimary || hand.isDrawing()) return;
    const pixel = map.getEventPixel(event) as Position;
    pressing = setTimeout(() => {
      wasLong = true;
      // The pixel is that of the press, but the frame is taken when the timer ends, so the place
      // fits the map as it lies then.
      listeners.longPress(frame().toPoint(pixel), frame().resolution);
    }, LONG_PRESS);
  });
  for (const type of ['pointerup', 'pointercancel']) viewport.addEventListener(type, () => clearTimeout(pressing));
  // OpenLayers sends this only once the finger has moved further than `SLIP`, so a slight tremble
  // doesn't end the press.
  map.on('pointerdrag', () => clearTimeout(pressing));
  // The app has opened a menu meanwhile, and must not take the lifted finger for a tap on it.
  viewport.addEventListener('touchend', (event) => wasLong && event.preventDefault());
  viewport.addEventListener('contextmenu', (event) => event.preventDefault());
  let taps: Position[] = [];
  map.on('click', ({ pixel }) => {
    // A tap that draws or chooses a place is no half of a double one, even if the tool has been put away by the second.
    taps = hand.isDrawing() || hand.isChoosingPlace() ? [] : [...taps.slice(-1), pixel as Position];
    if (!wasLong) hand.tap(pixel as Position, frame().resolution);
  });
  // OpenLayers sends `click` for each tap before this, so `taps` is up to date by now. It looks at
  // the time between the two, not at their distance, which is checked here.
  map.on('dblclick', ({ coordinate }) => {
    const [first, second] = taps;
    if (!second || Math.hypot(second[0] - first[0], second[1] - first[1]) > NEAR) return;
    const shown = map.getView();
    shown.animate({ zoom: (shown.getZoom() ?? 0) + 1, anchor: coordinate, duration: ZOOMING });
  });

  // `look` is changed in place, because the picture and the live layer were given this very
  // object.
  const changeLook = (change: Partial<Look>) => {
    Object.assign(look, change);
    picture.changed();
  };
  const snapshot = (type: 'takeSnapshot' | 'downloadSnapshot') => () =>
    void takeSnapshot(map).then((imageData) => post({ type, imageData }));
  const { pen } = hand;

  const operations: Omit<PageOperations, 'addOverlayLayer'> = {
    createFeature: ([id, ...props]) => scene.create(id, props),
    updateFeature: ([id, props]) => scene.update(id, props),
    removeFeature: scene.remove,
    // In a layer the app may know an item by a foreign id, so what is selected is `item.id`, the
    // scene's own key. An unknown id leaves the selection alone.
    selectFeatureById: (id, layerId) => {
      const item = scene.find(id, layerId);
      if (item) scene.select([item.id]);
    },
    clearSelection: scene.clearSelection,
    setTextSize: (size) => void (pen.textSize = size),
    setGridSize: (cells) => void (pen.gridSize = cells),
    setLineWidthSize: (pixels) => void (pen.lineWidth = pixels),
    setLineStartType: (ending) => void (pen.lineStart = ending),
    setLineEndType: (ending) => void (pen.lineEnd = ending),
    setIconData: (icons) => changeLook({ icons }),
    setTool: hand.setTool,
    setText: (text) => void (pen.text = text),
    setColor: (colour) => void (pen.color = colour),
    setFillColor: (colour) => void (pen.fill = colour),
    setIcon: (address) => void (pen.icon = address),
    removeLastPoint: hand.removeLastPoint,
    finishDrawing: hand.finish,
    setLabelSettings: (settings) => {
      labels.labelSettings = parse(settings, {});
      picture.changed();
    },
    onTakeSnapshot: snapshot('takeSnapshot'),
    onDownloadSnapshot: snapshot('downloadSnapshot'),
  };

  return { map, scene, picture, frame, look, changeLook, talking, listeners, operations, whenLifted: hand.whenLifted };
};
