import View from 'ol/View';
import type { Position } from '../../src/data/drawings/pageContract';
import { given } from './app';
import { earth } from './space';

export const STREETS = 16;
const WORLD = 2;

/** Without a home the app names the open sea. */
const isNowhere = (place: Position) => place.every((degree) => degree === 0);

/** Where the map opens: as it was left, else at home, else with the whole world. */
export const createView = () => {
  const { homeLocation = [0, 0], center = homeLocation, resolution } = given;
  // What was left there was never chosen, and by now there may be a home.
  const [place, zoom] = isNowhere(center) ? [homeLocation, undefined] : [center, given.zoom];
  const view = new View({ center: earth.place(place), zoom: zoom ?? (isNowhere(place) ? WORLD : STREETS), maxZoom: 20, minZoom: 2 });
  if (zoom === undefined && resolution && !isNowhere(place)) view.setResolution(resolution);
  return view;
};
