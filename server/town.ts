// The sample town, in metres: x runs along its quay to the east-north-east, y out onto the river.
export type Point = [x: number, y: number];

/** Where the quay begins, and how far it is turned from the east. */
const ORIGIN = { lat: 52.3779, lon: 4.9081 };
/**
 * The arguments are rise and run: 89 to the north for 217 to the east, which gives about 0.389
 * radians or 22.3 degrees, counterclockwise from the east.
 */
export const TURN = Math.atan2(89, 217);
/**
 * Metres in one degree. A degree of longitude shrinks with the cosine of the latitude, here to
 * about 67,960 m. Both values are fixed at ORIGIN, so the town is treated as flat and the error
 * grows with the distance from there.
 */
const METRES = { lat: 111_320, lon: 111_320 * Math.cos((ORIGIN.lat * Math.PI) / 180) };

/** Of a tile at zoom level 0, for a metre in the town. */
export const METRES_TO_PIXELS = 512 / (2 * Math.PI * 6_378_137 * Math.cos((ORIGIN.lat * Math.PI) / 180));

/**
 * Turns the point by TURN first, while both axes are still metres, and only then divides by the
 * two different degree lengths; the other way round would skew the town. [1000, 0] becomes 925 m
 * east and 379 m north, so about 0.01361 is added to the longitude and 0.00341 to the latitude.
 * The result has the longitude first.
 */
export const toLonLat = ([x, y]: Point): [lon: number, lat: number] => [
  ORIGIN.lon + (x * Math.cos(TURN) - y * Math.sin(TURN)) / METRES.lon,
  ORIGIN.lat + (x * Math.sin(TURN) + y * Math.cos(TURN)) / METRES.lat,
];

/** Rounds the corners off, as water and old roads do. */
const smooth = (points: Point[], times = 3): Point[] => {
  if (times === 0) return points;
  // Each stretch between two neighbours is replaced by its points at one quarter and three
  // quarters, which cuts the corner between them. Because of slice(1), index points to the start
  // of the stretch whose end is [x, y].
  const cut = points.slice(1).flatMap(([x, y], index): Point[] => {
    const [a, b] = points[index];
    return [
      [a * 0.75 + x * 0.25, b * 0.75 + y * 0.25],
      [a * 0.25 + x * 0.75, b * 0.25 + y * 0.75],
    ];
  });
  // The two ends are put back unchanged, so a smoothed line still begins and ends where it was
  // drawn. Every pass doubles the number of points: 12 become 96 after three. The list needs at
  // least one point.
  return smooth([points[0], ...cut, points.at(-1)!], times - 1);
};

/** "0,0 10,5" as a list. */
const points = (text: string) => text.split(' ').map((point) => point.split(',').map(Number) as Point);

/** An area with round corners. */
const round = (text: string): Point[] => {
  const corners = points(text);
  // First and last corner bound the edge that closes the area; the text does not repeat the first
  // corner.
  const [[a, b], [c, d]] = [corners[0], corners.at(-1)!];
  // Since smooth keeps its ends sharp, the ring starts and ends in the middle of a straight edge
  // instead of at a corner. For the first park that is [55, -272.5].
  const middle: Point = [(a + c) / 2, (b + d) / 2];
  return smooth([middle, ...corners, middle]);
};

/**
 * Counterclockwise along the town's own axes, so a box is turned with the quay. Unlike the result
 * of round, the ring does not repeat its first corner.
 */
export const box = (left: number, bottom: number, right: number, top: number): Point[] => [
  [left, bottom],
  [right, bottom],
  [right, top],
  [left, top],
];

const SOUTH_BANK = points(
  '-30000,-5000 -14000,-2600 -8000,-500 -4000,500 -1900,250 -900,34 1000,34 2100,-150 4300,-900 9000,-300 15000,1700 30000,1000',
);
/**
 * Runs from east to west, against SOUTH_BANK, so that the two joined go once around the water.
 */
const NORTH_BANK = points(
  '30000,2200 15000,2900 9000,700 4300,100 2100,560 900,640 -700,600 -1900,880 -4000,1100 -8000,100 -14000,-1900 -30000,-4100',
);

/**
 * The banks are smoothed apart: smoothing them as one ring would also round the corners at the far
 * ends, where x is 30000 or -30000.
 */
export const RIVER = [...smooth(SOUTH_BANK), ...smooth(NORTH_BANK)];
/**
 * The upper edge at 60 lies beyond the shoreline, so each dock overlaps the river and no strip of
 * land is left between them.
 */
export const DOCKS = [box(330, -150, 405, 60), box(500, -210, 570, 60), box(-640, -90, -590, 60)];
/** Paved, and free of houses. */
export const QUAYS = [box(-590, 2, 1010, 34), box(-300, 640, 905, 668)];
/** Piers and an island: land inside the water. */
export const PIERS = [box(-76, 20, -46, 232), box(-110, 214, -12, 240), box(440, 20, 456, 150)];
export const LAKES = [round('-2600,-1500 -2100,-1350 -1800,-1700 -2200,-2000 -2700,-1800')];
/**
 * Open lines, not areas. The second ends inside the dock at x 330 to 405, and smooth leaves that
 * end in place.
 */
export const CANALS = [
  { width: 26, line: smooth(points('-470,40 -500,-260 -430,-560 -120,-730 260,-740 600,-600 730,-330 745,40'), 4) },
  { width: 15, line: smooth(points('-210,40 -225,-190 -150,-400 60,-470 270,-430 365,-300 367,-140'), 4) },
];
export const PARKS = [
  round('60,-330 190,-345 220,-230 150,-205 50,-215'),
  round('-760,-330 -540,-360 -520,-620 -640,-760 -860,-600'),
  round('780,-420 1050,-300 1200,-560 980,-820 760,-700'),
  round('-700,700 -300,690 -260,960 -640,1040'),
];
export const WOODS = [
  round('-7000,-3500 -4000,-2600 -3200,-4800 -6000,-6500 -8500,-5200'),
  round('3500,2200 6500,2600 7000,5000 4000,5600 2800,3800'),
  round('5000,-3600 8200,-2900 9500,-5200 6400,-6900 4600,-5400'),
  round('-9000,2600 -5200,2100 -4300,4200 -7400,5600'),
];
/** What is built over, as it is seen from far away. */
export const DISTRICTS = [
  round('-1900,250 -900,34 1000,34 2000,-150 1900,-1500 600,-2000 -900,-1900 -1900,-1100'),
  round('-1500,820 -700,600 900,640 1900,620 1600,1700 200,2000 -1300,1700'),
  round('-9800,-900 -8400,-800 -8300,-1900 -9700,-2100'),
  round('8200,1200 9600,1300 9800,2500 8300,2600'),
  round('2600,-5200 3700,-5000 3600,-6100 2500,-6200'),
  round('-2500,6300 -1200,6100 -900,7200 -2300,7500'),
];

/** Motorways, through roads, streets and lanes. */
type Road = { name: string; kind: 0 | 1 | 2 | 3; line: Point[] };
/**
 * Streets and lanes keep their exact corners. Line ends survive in either case, so Station Avenue
 * still meets Lantern Street at -340,-188.
 */
const road = (name: string, kind: Road['kind'], line: string): Road => ({
  name,
  kind,
  line: kind < 2 ? smooth(points(line)) : points(line),
});

/**
 * The ring uses round because road would leave a sharp corner where it closes. Harbour Quay,
 * Dockside and Shipyard Quay share one line, broken at the docks; whoever moves a dock must move
 * these ends too.
 */
export const ROADS: Road[] = [
  { name: 'Great Ring', kind: 0, line: round('-2600,-2300 0,-2700 2700,-2100 3300,300 2600,2500 0,3000 -2600,2400 -3200,200') },
  road('Sea Road', 0, '-30000,3500 -12000,3000 -6000,2300 -2450,1450'),
  road('East Road', 0, '2600,-520 7000,-2000 14000,-1500 30000,-3800'),
  road('South Road', 0, '-330,-2300 0,-3200 900,-7000 -500,-14000 800,-30000'),
  road('North Road', 0, '-300,2300 -200,3300 -300,7000 900,14000 -600,30000'),
  road('Long Bridge Road', 1, '-330,-2420 -345,-1500 -340,-760 -335,-90 -335,700 -320,1600 -300,2500'),
  road('Station Avenue', 1, '-2880,-250 -1500,-430 -700,-200 -340,-188'),
  road('Mill Avenue', 1, '-340,-610 400,-840 1300,-700 2650,-540'),
  road('Dyke Road', 1, '-2450,1450 -1500,1000 -330,760 900,800 2920,1150'),
  road('Harbour Quay', 2, '-580,0 322,0'),
  road('Dockside', 2, '415,0 492,0'),
  road('Shipyard Quay', 2, '580,0 1000,0'),
  road('Rope Street', 2, '-460,-88 322,-88'),
  road('Lantern Street', 2, '-340,-188 490,-188'),
  road('Market Street', 2, '-470,-290 40,-280 330,-292'),
  road('Cooper Street', 2, '-450,-385 480,-385'),
  road('Weaver Street', 2, '-440,-500 560,-500'),
  road('Gate Street', 2, '-340,-610 540,-600'),
  road('Anchor Lane', 3, '-270,0 -270,-610'),
  road('Compass Street', 2, '-150,0 -150,-680'),
  road('Bell Lane', 3, '-60,0 -60,-290'),
  road('Lime Lane', 3, '-20,-290 -20,-610'),
  road('Captain Street', 2, '40,0 40,-720'),
  road('Salt Lane', 3, '130,0 130,-188'),
  road('Tower Street', 2, '245,0 245,-710'),
  road('Tar Lane', 3, '322,0 322,-292'),
  road('Sail Street', 2, '430,40 430,-640'),
  road('Crane Street', 2, '585,30 585,-480'),
  road('Basin Lane', 3, '660,0 660,-380'),
  road('Well Lane', 3, '-400,-88 -400,-500'),
  road('West Street', 2, '-580,0 -560,-200 -700,-200'),
  road('Ferry Street', 2, '-700,-200 -860,-60 -1000,-60'),
  road('Fisher Lane', 3, '-860,-60 -860,-360 -1300,-420'),
  road('Garden Street', 2, '-900,-700 -300,-1000 500,-1020 1200,-960'),
  road('Orchard Street', 2, '-900,-1100 -340,-1250 600,-1280 1300,-1150'),
  road('Meadow Lane', 3, '60,-740 60,-1500'),
  road('Chapel Lane', 3, '420,-840 440,-1500'),
  road('School Street', 2, '820,-790 860,-1500'),
  road('Hill Lane', 3, '-620,-860 -640,-1500'),
  road('North Quay', 2, '-300,655 900,700'),
  road('Beacon Street', 2, '80,670 80,1500'),
  road('Gull Lane', 3, '330,680 330,1300'),
  road('Tide Street', 2, '620,690 620,1500'),
  road('Reed Lane', 3, '-300,1000 900,1010'),
  road('Heron Street', 2, '-300,1250 1000,1260'),
];

/**
 * Positions are set by hand and do not follow the outlines above. Old Town starts at 14, just
 * after Harbour Town stops at 13, so the ranges of these two neighbours do not overlap.
 */
export const PLACES: { name: string; at: Point; size: 1 | 2 | 3; from: number; to: number; water?: true }[] = [
  { name: 'Harbour Town', at: [0, -350], size: 3, from: 9, to: 13 },
  { name: 'Old Town', at: [-95, -240], size: 2, from: 14, to: 15 },
  { name: 'North Bank', at: [220, 1130], size: 2, from: 13, to: 15 },
  { name: 'Garden Side', at: [100, -1150], size: 2, from: 13, to: 15 },
  { name: 'Westhaven', at: [-9050, -1450], size: 2, from: 10, to: 14 },
  { name: 'Easterby', at: [9000, 1900], size: 2, from: 10, to: 14 },
  { name: 'Southmoor', at: [3100, -5650], size: 2, from: 10, to: 14 },
  { name: 'Northfield', at: [-1700, 6800], size: 2, from: 10, to: 14 },
  { name: 'Great Water', at: [180, 330], size: 2, from: 12, to: 17, water: true },
  { name: 'Lime Park', at: [135, -275], size: 1, from: 16, to: 19 },
  { name: 'Rampart Park', at: [-680, -530], size: 1, from: 15, to: 19 },
  { name: 'Swan Park', at: [980, -560], size: 1, from: 15, to: 19 },
  { name: 'Signal Pier', at: [-61, 130], size: 1, from: 17, to: 19 },
  { name: 'Warehouse 12', at: [-110, -44], size: 1, from: 17, to: 19 },
  { name: 'Fire Station', at: [85, -44], size: 1, from: 16, to: 19 },
];

/** In metres, by kind. */
export const ROAD_WIDTHS = [26, 16, 9, 6];

/** Every hundred metres or so along the streets. */
export const HYDRANTS = ROADS.filter(({ kind }) => kind === 2).flatMap(({ line }) =>
  line.slice(1).flatMap(([x, y], index) => {
    const [a, b] = line[index];
    // Counted for each straight stretch on its own. The 720 m of Captain Street give 7, about 103
    // m apart; a stretch under 55 m gives 0, and the division by count below never runs.
    const count = Math.round(Math.hypot(x - a, y - b) / 110);
    return Array.from({ length: count }, (_, step): Point => {
      // The 0.4 keeps hydrants away from both ends of a stretch, where streets often cross: on
      // Captain Street the first stands 41 m from the start, the last 62 m before the end.
      const part = (step + 0.4) / count;
      // The 4 m on both axes move it off the middle of the street, which is 9 m wide. Captain
      // Street's first comes to about [44, -37].
      return [a + (x - a) * part + 4, b + (y - b) * part + 4];
    });
  }),
);
