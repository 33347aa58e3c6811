/*
 * Renders the bars of the map from fixed sample features, with callbacks that mostly do nothing.
 * The mapBars record gives each state a name and a function that builds its elements, and Footer
 * puts what it is given at the bottom of a screen. The features made by select serve twice:
 * fillMap puts some of them into the store, and the states hand them over as the current
 * selection. The main trace a press leaves here is a label pushed to the answers list, which is
 * shared with kitSample.
 */
import { useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { addFeature } from '../../src/data/drawings/slices';
import { Layer } from '../../src/data/drawings/layers';
import type { SelectedFeature } from '../../src/data/drawings/pageContract';
import { BaseLayers } from '../../src/map/bars/BaseLayers';
import { DrawToolOptions } from '../../src/map/bars/DrawToolOptions';
import { IconModal } from '../../src/map/bars/IconModal';
import { LineStyle } from '../../src/map/bars/LineStyle';
import { NotesModal } from '../../src/map/bars/NotesModal';
import { PreparedData } from '../../src/map/bars/PreparedData';
import { RenderTools, type RenderToolsProps } from '../../src/map/bars/RenderTools';
import { SelectionInfo, type SelectionInfoProps } from '../../src/map/bars/SelectionInfo';
import { SelectionModal, type SelectionModalProps } from '../../src/map/bars/SelectionModal';
import { AddressActions, CoordHeader, MeasureHeader, SearchAddressActions } from '../../src/map/bars/toolHeaders';
import { answers } from './kitSample';
import { dispatch } from '../../src/store/access';

/**
 * Fills the callback props without any effect, so that a press on most of these buttons changes
 * nothing.
 */
const nothing = () => {};
const board = 'map@object.quelm.test';

/**
 * Builds a feature as the selection holds it. The geometry is the same point for each type, even
 * for a pen line or a grid, and the cast hides whatever else is lacking. Since properties are
 * spread after type, a type among them would win over the argument.
 */
const select = (id: string, type: string, properties = {}, layer: number = Layer.Annotation): SelectedFeature =>
  ({
    id,
    label: '',
    geometry: { type: 'Point', coordinates: [4.9, 52.4] },
    properties: { type, ...properties },
    layer: { id: '', type: layer },
  }) as SelectedFeature;

const changed = { modifiedBy: 'user1@quelm.test', modifiedAt: '2027-01-01T00:00:00.000Z' };
/**
 * The notes mix markup with a tel: link, so the views that show them have to deal with both a line
 * break and a number to dial.
 */
const hydrant = select('hydrant', 'icon', { label: 'Hydrant 12', notes: 'Opens to the left<br>Key: tel:+31201234567', ...changed });
const line = select('line', 'pen', { label: 'Hose', color: 'ff0000', ...changed });
const grid = select('grid', 'grid', { label: 'Search', 'grid-size': 12 });
/**
 * The id is an address with a resource after the slash. fillMap stores the resource under this
 * very id, so the two have to stay equal for the selection and the store to speak of the same
 * device.
 */
const bea = select('user0@quelm.test/hh', 'resource', { label: 'Bea 0' }, Layer.Marker);
const place = select('lookupMarker', 'marker', { label: 'Harbour', address: 'Quay 4, Northport' }, Layer.Marker);

/**
 * Fills the store with what the selected features refer to. Hydrant, line and grid go in as
 * features of one board, while Bea goes in as a user and a resource. The marker called place is
 * not stored at all and exists in the selection alone.
 */
export const fillMap = () => {
  for (const feature of [hydrant, line, grid]) dispatch(addFeature({ jid: board, feature }));
  dispatch({
    type: 'UPDATE_USERS',
    users: { 'user0@quelm.test': { jid: 'user0@quelm.test', alias: 'Bea 0', email: 'bea@quelm.test' } },
  } as never);
  // Position, speed and accuracy are strings here, and altitude is an empty one, so whoever shows
  // them has to convert them and cope with a value that is not there.
  const resource = {
    full_jid: bea.id,
    presence: 'online',
    lat: '52.370216',
    lon: '4.895168',
    speed: '2.6',
    accuracy: '12.04',
    altitude: '',
  };
  dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources: [{ id: bea.id, resource }] } as never);
};

/**
 * The common ground of the toolbar states. Each state spreads this first and writes its own props
 * behind it, so that those win, as the filled icons do over the empty list here.
 */
const tools: RenderToolsProps = {
  type: 'map',
  canEdit: true,
  currentTool: 'pan',
  selection: [],
  penColor: '#0000FF',
  icons: [],
  togglePanSelect: nothing,
  onToolChange: nothing,
  onAnnotationPress: nothing,
  toggleColorPalette: nothing,
  toggleIconPalette: nothing,
  toggleOptionsMenu: nothing,
  onSelectPenColor: nothing,
  onSelectIcon: nothing,
};
/**
 * Sixty names, from fire_engine_0.png to fire_engine_59.png, so that the icon palette has a long
 * list to lay out.
 */
const icons = Array.from({ length: 60 }, (_, n) => ({ file_name: `fire_engine_${n}.png` }));

/**
 * The current values that both the drawing options and the selection dialog start from, kept in
 * one place so that the two agree.
 */
const look = { color: '#ffff00', gridSize: 12, textSize: 2 };
const option = { onColor: nothing, onGridSize: nothing, onLineStyle: nothing, onTextSize: nothing, onUndo: nothing, onAccept: nothing };
/**
 * Partial lets this list stay incomplete for the type checker. A callback the dialog comes to
 * require has to be added by hand.
 */
const callbacks: Partial<SelectionModalProps> = {
  onDelete: nothing,
  onTransform: nothing,
  onViewResources: nothing,
  onViewExternalLocations: nothing,
  onViewListFeatureLayer: nothing,
  onViewProfile: nothing,
  setTracking: nothing,
  onNavMenu: nothing,
  onEdit: nothing,
  onList: nothing,
  onOpen: nothing,
  onAnnotations: nothing,
  onGridSize: nothing,
  onGridOrigin: nothing,
  onColor: nothing,
  onLineStyle: nothing,
  onTextSize: nothing,
  onViewMetadata: nothing,
  toggleLabel: nothing,
  onLock: nothing,
  onGetDirections: nothing,
  onCopyAddress: nothing,
  onSetHomeLocation: nothing,
  onHide: nothing,
};
/**
 * The rights that the drawn features have in common. A state can take one back by naming it after
 * the spread.
 */
const drawn = { canDelete: true, canTransform: true, canColor: true, canLock: true, canViewMetadata: true };

/**
 * The info strip with an empty selection unless told otherwise. The spread stands last, so a
 * caller can replace any default, including tool and the callbacks. A press that pans to a search
 * result leaves that result's label in answers, where it can be read.
 */
const Strip = (properties: Partial<SelectionInfoProps>) => (
  <SelectionInfo
    tool="select"
    selection={[]}
    show
    onClose={nothing}
    onPanToSearchMarker={(_, label) => answers.push(label)}
    {...properties}
  />
);
/**
 * Shows the strip and the dialog for one and the same selection. It is taken out of the flags so
 * that both get it, and it is passed last so that nothing spread before can replace it.
 */
const Selected = ({ selection, ...flags }: Partial<SelectionModalProps> & { selection: SelectedFeature[] }) => (
  <View>
    <Strip selection={selection} />
    <SelectionModal {...callbacks} {...look} {...flags} selection={selection} />
  </View>
);

/**
 * Each result is numbered from one and lies one degree further east: for n = 1 the label is "2.
 * Harbour Street" and lon is 5. The address is long on purpose for the layout, and place_id is
 * simply the name, so the names have to differ.
 */
const results = ['Harbour', 'Harbour Street', 'Old Harbour'].map((name, n) => ({
  place_id: name,
  name,
  label: `${n + 1}. ${name}`,
  lat: 52,
  lon: 4 + n,
  address: `${name} 4, 1013 AB Northport, Province of the Long Names`,
}));
/**
 * Values of unlike shapes in one record: markup with a link, a web address without its scheme, and
 * a list that mixes an object with a plain string.
 */
const pump = {
  id: '4_17',
  Name: 'Pump 4',
  website: 'www.quelm.test/pumps',
  description: '<b>Diesel</b>, see <a href="https://quelm.test">the plan</a>',
  valves: [{ turns: 12, opensTo: 'left' }, 'spare'],
};

/**
 * A component of its own because it needs state, which the plain functions in mapBars should not
 * hold. Once closed, the dialog stays away until the component is mounted anew.
 */
const Lines = () => {
  const [isOpen, setOpen] = useState(true);
  return (
    <LineStyle visible={isOpen} title="Line Style" start={1} end={2} thickness={8} onUpdate={nothing} onClose={() => setOpen(false)} />
  );
};

/** The bars of the map, each in a state in which they are met. */
export const mapBars: Record<string, () => ReactNode> = {
  idle: () => <RenderTools {...tools} />,
  tools: () => <RenderTools {...tools} showAnnotations />,
  // White as the pen colour and both palettes open at once, with the sixty icons in place of the
  // empty list.
  palettes: () => <RenderTools {...tools} penColor="#FFFFFF" currentTool="select" icons={icons} showIconPalette showColorPallete />,
  // One options bar for each tool, stacked in a scroll view because together they may be higher
  // than the footer allows.
  drawing: () => (
    <ScrollView>
      {['pen', 'circle', 'text', 'grid', 'qvbx', 'linestring'].map((tool) => (
        <DrawToolOptions key={tool} tool={tool} {...look} {...option} />
      ))}
      <MeasureHeader />
      <CoordHeader />
      <IconModal currentIcon="fire.png" enabled onPlaceIcon={nothing} />
      <AddressActions onFindAddress={nothing} onGetDirections={nothing} onCopy={nothing} />
    </ScrollView>
  ),
  'line style': () => <Lines />,
  // Each feature comes with the rights that suit its type, so the dialogs differ in the buttons
  // they can offer. The marker gets none of the drawing rights.
  selection: () => (
    <ScrollView>
      <Selected selection={[hydrant]} {...drawn} canEdit canToggleLabel />
      <Selected selection={[line]} {...drawn} canSetLineStyle />
      <Selected selection={[grid]} {...drawn} isGrid />
      <Selected selection={[place]} canGetDirections canCopyAddress canSetHomeLocation canHide />
    </ScrollView>
  ),
  // First one person who is being tracked, since trackedResource equals the selected id, then a
  // mixed selection of four. There canTransform stands after the spread and turns the true from
  // drawn into false.
  people: () => (
    <ScrollView>
      <Selected selection={[bea]} canFollow canGetNavMenu trackedResource={bea.id} canToggleLabel labelToggled />
      <Selected selection={[bea, hydrant, line, place]} {...drawn} canTransform={false} />
      <Strip tool="navMenu" selection={[bea]} />
    </ScrollView>
  ),
  notes: () => <NotesModal selection={[hydrant]} show onClose={nothing} onSave={nothing} />,
  // The same strip once with three results and once with an error, given as a translation key
  // rather than as text.
  addresses: () => (
    <View>
      <Strip tool="searchAddress" searchResults={results} />
      <SearchAddressActions onReSearch={nothing} onSetHomeLocation={nothing} canSetHomeLocation />
      <Strip tool="searchAddress" searchError={{ key: 'geocoder:no_results' }} />
    </View>
  ),
  'base maps': () => (
    <BaseLayers
      options={['Streets', 'Satellite', 'Water'].map((text) => ({ text, value: text, selected: text === 'Water', radio: true }))}
      onOptionPress={nothing}
    />
  ),
  facts: () => <PreparedData data={pump} label="Pump 4" />,
};

/** As on the map: at the foot of the screen, and no higher than two thirds of it. */
export const Footer = ({ children }: { children: ReactNode }) => (
  <View style={styles.screen}>
    <View style={styles.footer}>{children}</View>
  </View>
);

/**
 * The share of the height in footer is measured against screen, which is why screen has to fill
 * its parent with flex: 1. At 65% of a screen 800 high, the footer ends at 520, and longer content
 * has to scroll within it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end', backgroundColor: '#354' },
  footer: { maxHeight: '65%', paddingBottom: 10, backgroundColor: 'rgba(0,0,0,0.9)' },
});
