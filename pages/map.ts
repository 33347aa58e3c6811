import Map from 'ol/Map';
import View from 'ol/View';
import { fromLonLat } from 'ol/proj';
import { given, post } from './surface/app';
import { tileLayer } from './surface/tiles';

const init = () => {
  const { center = given.homeLocation ?? [0, 0], zoom = 15, layer } = given;
  const map = new Map({
    target: 'ol',
    controls: [],
    layers: layer ? [tileLayer(JSON.parse(layer))] : [],
    view: new View({ center: fromLonLat(center), zoom }),
  });
  map.once('rendercomplete', () => post({ type: 'loaded' }));
};

Object.assign(window, { init });
