/*
 * Turns addresses into coordinates and coordinates into the nearest door, without asking an
 * outside service. Doors are laid along the streets once, when the module loads, and both uses of
 * the route read that same list. A request with an address is a search; one without it must carry
 * lon and lat.
 */
import { json, refuse, type Feature } from '../routing';
import { PLACES, ROADS, toLonLat, type Point } from '../town';

/** On each side of a street there is a door every ten metres. */
const DOORS = 5;
const NEAR = 150;
const MOST = 12;

type Spot = { name: string; lon: number; lat: number; address: string };

const spotAt = (name: string, address: string, at: Point): Spot => {
  const [lon, lat] = toLonLat(at);
  return { name, lon, lat, address: `${address}, Harbour Town` };
};

/** The doors of a street, in the order of their numbers. */
const doorsOf = ({ name, line }: (typeof ROADS)[0]) => {
  const doors: Spot[] = [];
  // How far into the current stretch the next door lies. The rest carries over a bend: on a
  // stretch of 12 metres doors stand at 0, 5 and 10, left ends at 15, and the next stretch begins
  // with a door at 3.
  let left = 0;
  line.slice(1).forEach(([x, y], index) => {
    const [a, b] = line[index];
    const length = Math.hypot(x - a, y - b);
    for (; left < length; left += DOORS) {
      const part = left / length;
      const house = `${name} ${doors.length + 1}`;
      doors.push(spotAt(house, house, [a + (x - a) * part, b + (y - b) * part]));
    }
    left -= length;
  });
  return doors;
};

const STREETS = ROADS.filter(({ kind }) => kind > 0).map((road) => ({ name: road.name, doors: doorsOf(road) }));
const LANDMARKS = PLACES.map(({ name, at }) => spotAt(name, name, at));

/**
 * Treats the town as flat. A degree of longitude shrinks with the cosine of the latitude: at 60
 * degrees north, 0.001 degrees is about 56 metres eastward but 111 northward.
 */
const metresBetween = (a: { lon: number; lat: number }, b: { lon: number; lat: number }) =>
  Math.hypot((a.lon - b.lon) * Math.cos((a.lat * Math.PI) / 180), a.lat - b.lat) * 111_320;

/** Streets and landmarks by a part of their name; a number before or behind a street picks the door. */
const search = (wanted: string) => {
  const place = wanted
    .trim()
    .toLowerCase()
    .replace(/,\s*harbour town$/, '');
  // The street part is lazy, so closing digits go to behind: "rope street 12" gives "rope street"
  // and "12", which is index 11. Without a number, or with one past the last door, the middle door
  // stands for the street.
  const [, before, street, behind] = /^(\d*)[\s,]*(.*?)[\s,]*(\d*)$/.exec(place)!;
  const find = <T extends { name: string }>(spots: T[], part: string) => spots.filter(({ name }) => name.toLowerCase().includes(part));
  const streets = find(STREETS, street).map(({ name, doors }) => {
    const door = doors[Number(before || behind) - 1];
    return door ?? { ...doors[Math.floor(doors.length / 2)], name, address: `${name}, Harbour Town` };
  });
  return [...streets, ...find(LANDMARKS, place)];
};

export const geocoder: Feature = {
  routes: {
    'POST /geocode/search': ({ fields }) => {
      const address = fields.get('address');
      if (address) {
        const centre = json<{ lon: number; lat: number }>(fields.get('location') ?? '{}');
        // Without a location the distances are NaN, which sort takes as equal, so streets stay
        // before landmarks.
        const found = search(address).sort((a, b) => metresBetween(a, centre) - metresBetween(b, centre));
        return JSON.stringify(found.slice(0, MOST).map((spot) => ({ ...spot, place_id: spot.address })));
      }
      // Number(null) would be 0, a real coordinate; NaN makes a missing field fail the check
      // below.
      const here = { lon: Number(fields.get('lon') ?? NaN), lat: Number(fields.get('lat') ?? NaN) };
      if (Number.isNaN(here.lon + here.lat)) refuse('There is no such place', { key: 'geocoder:error:service_external' });
      const doors = STREETS.flatMap((street) => street.doors);
      const nearest = doors.reduce((best, door) => (metresBetween(door, here) < metresBetween(best, here) ? door : best));
      // Nobody lives on the water.
      return metresBetween(nearest, here) < NEAR ? { name: nearest.name, address: nearest.address } : {};
    },
  },
};
