import ImageLayer from 'ol/layer/Image';
import Projection from 'ol/proj/Projection';
import Static from 'ol/source/ImageStatic';
import View from 'ol/View';
import type { Extent, Position, Surface, WhiteboardImage } from '../src/data/drawings/pageContract';
import { given, offer, post } from './surface/app';
import { createOverlays } from './surface/overlays';
import { image as plane } from './surface/space';
import { createSurface } from './surface/surface';

const ZOOM_IN = 9;
/** Small enough for a phone that is held across, in points. */
const LEAST_SIDE = 100;
/** The app's title bar lies over the upper edge, and its tools over the lower one. */
const padding = [58, 8, 78, 8];

/** An image on which people draw; its own units are those of the view. */
const start = () => {
  const picture = new ImageLayer<Static>();
  const { map, scene, operations } = createSurface(plane, new View({ center: [0, 0], resolution: 1 }), [picture]);
  let extent: Extent = [0, 0, 1, 1];

  const fit = () => map.getView().fit(extent, { padding, duration: 200 });
  const tellView = () => {
    const view = map.getView();
    post({ type: 'view', props: { center: view.getCenter() as Position, zoom: view.getZoom() ?? 0 } });
  };

  const setImageData = ({ width = 0, height = 0, extent: given0, imageBase64 }: WhiteboardImage) => {
    extent = given0 ?? [0, 0, width, height];
    const projection = new Projection({ code: 'image', units: 'pixels', extent });
    picture.setSource(new Static({ url: imageBase64, projection, imageExtent: extent }));
    const largest = Math.max(extent[2] - extent[0], extent[3] - extent[1]) / LEAST_SIDE;
    const view = new View({ projection, center: [0, 0], maxResolution: largest, minResolution: largest / 2 ** ZOOM_IN });
    map.setView(view);
    if (given.center && given.zoom !== undefined) {
      view.setCenter(given.center);
      view.setZoom(given.zoom);
    } else view.fit(extent, { size: map.getSize(), padding });
    // Not before: without its picture the view is nobody's choice, and would be kept for the next time.
    map.on('moveend', tellView);
  };

  const whiteboard: Pick<Surface, 'view' | 'items'> = { view: { getZoom: () => map.getView().getZoom() }, items: scene.items };
  return {
    ...operations,
    addOverlayLayer: createOverlays(map, plane, scene).addOverlayLayer,
    setImageData,
    zoomToFit: fit,
    zoomToOriginal: () => map.getView().animate({ resolution: 1, duration: 200 }),
    whiteboard,
  };
};

offer(start);
