/*
 * Lays out the app's icons on one scrolling page, once on black and once on gray, each cell with a
 * test id. A set maps names to functions that return SVG text; Sheet calls them with the arguments
 * listed for the name, and Cell draws the text in the sizes that suit it. An icon with several
 * lists of arguments gets a cell for each.
 */
import { ScrollView, Text, View } from 'react-native';
import { QM_GREEN, QM_LIGHT_GREEN, QM_ORANGE, QM_WHITE, SEARCH_MARKER } from '../../src/core/colors';
import * as CallIcons from '../../src/icons/calls';
import { CommonIcons } from '../../src/icons/common';
import { drawingToolIcons } from '../../src/icons/drawingTools';
import { FileIcons } from '../../src/icons/files';
import { MapToolIcons } from '../../src/icons/mapTools';
import { originalBearingIcon, resourceMarkerIcon } from '../../src/icons/locationMarkers';
import { marker } from '../../src/icons/marker';
import { ShellIcons } from '../../src/icons/shell';
import { TabIcons } from '../../src/icons/tabs';
import { SvgUri } from '../../src/ui/SvgUri';

const GOLD = '#f5d91c';
const SILVER = '#e4efe9';
/**
 * An inner array holds the arguments of one call, so this makes two cells, one gold and one
 * silver.
 */
const roles = [[GOLD], [SILVER]];
const white = [['#fff']];
const onOff = [[true], [false]];

const fix = { lat: 1, lon: 1, accuracy: 5 };
const moving = { speed: 2, bearing: 45 };

type Factory = (...args: any[]) => string;

/**
 * Every member of a set is called and its result drawn, so only functions that return SVG text may
 * be in here; for CallIcons that goes for all the module exports.
 */
const sets: Record<string, Record<string, Factory>> = {
  FileIcons,
  CommonIcons,
  MapToolIcons,
  TabIcons,
  ShellIcons,
  CallIcons,
  drawingToolIcons,
  markers: { marker, resourceMarkerIcon, originalBearingIcon },
};

// What the screens pass where it matters; all others are shown as they are drawn without arguments.
const calls: Record<string, unknown[][]> = {
  sitrep: [['#fff'], ['#ff4040']],
  popupIcon: white,
  swipeFinger: [[true], [false]],
  signalStrength: [[0], [50], [100]],
  notifications: white,
  nearbyDevices: white,
  microphone: white,
  battery: white,
  pin: [['#fff', '#000']],
  crownIcon: roles,
  imtCrownIcon: roles,
  incidentCommanderIcon: roles,
  incidentManagementIcon: roles,
  groupCommanderIcon: roles,
  groupManagementIcon: roles,
  groupShareCommanderIcon: roles,
  groupShareManagementIcon: roles,
  cogIcon: [[QM_GREEN], [QM_WHITE]],
  treeArrow: [['#ffff9e']],
  textSizeToolIcon: [[QM_WHITE, 1], [QM_WHITE, 2], [QM_WHITE, 3]], // prettier-ignore
  rapidSOS: [['#fff', '#f00']],
  targetIcon: [[true], [false]],
  ToggleCamera: onOff,
  ToggleSound: onOff,
  ToggleMic: onOff,
  TogglePresent: onOff,
  marker: [[QM_LIGHT_GREEN], [SEARCH_MARKER]],
  resourceMarkerIcon: [
    [{ presence: 'online' }],
    [{ presence: 'unavailable' }],
    [moving],
    [{ ...fix, mode: 'auto' }, true],
    [{ ...fix, ...moving }, true],
    [{ mode: 'auto' }, true],
    [{ ...fix, mode: 'manual', source: 'gps' }, true],
    [{ ...fix, mode: 'manual', source: 'user' }, true],
  ],
};
/**
 * TabIcons takes these for each of its icons and does not look into calls.
 */
const tabCalls = [[QM_GREEN], [QM_ORANGE]];

/** Without a viewBox a drawing is shown in its own size, since nothing scales it; one of them leaves even that to the screen. */
const sizes = (text: string) => {
  // With a viewBox the drawing scales and is shown at 96 and at 32; an empty object below means
  // once, with no size given.
  if (text.includes('viewBox')) return [{ width: 96, height: 96 }, { width: 32, height: 32 }]; // prettier-ignore
  return text.includes('width=') ? [{}] : [{ width: 36, height: 28 }];
};

const Cell = ({ name, text }: { name: string; text: string }) => (
  <View testID={`icon ${name}`} style={{ width: 144, padding: 4 }}>
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
      {sizes(text).map((size, n) => (
        <SvgUri key={n} svgXmlData={text} {...size} />
      ))}
    </View>
    <Text style={{ color: '#fff', fontSize: 10 }}>{name}</Text>
  </View>
);

/**
 * A name without an entry gets [[]], one call with no arguments; an empty outer array would show
 * nothing at all. signalStrength has three entries and so fills three cells, with 0, 50 and 100.
 * Outside TabIcons the entries are found by name alone, so icons of the same name in two sets
 * would share them.
 */
const Sheet = ({ set, ground }: { set: string; ground: string }) => (
  <View testID={`${set} on ${ground}`} style={{ flexDirection: 'row', flexWrap: 'wrap', backgroundColor: ground }}>
    {Object.entries(sets[set]).flatMap(([name, draw]) =>
      (set === 'TabIcons' ? tabCalls : (calls[name] ?? [[]])).map((args, n) => <Cell key={name + n} name={name} text={draw(...args)} />),
    )}
  </View>
);

const Icons = () => (
  <ScrollView>
    {['black', 'gray'].map((ground) => Object.keys(sets).map((set) => <Sheet key={set + ground} set={set} ground={ground} />))}
  </ScrollView>
);

export default Icons;
