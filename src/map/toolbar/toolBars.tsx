/*
 * Tells for each tool which bar is shown and what happens when the tool is left. The bars read the
 * toolbar's state through a subscription and hand each press to a function that takes the toolbar;
 * the table at the end ties both to the tools.
 */
import { formatLatLon, mapValues } from '../../core/utils';
import { KINDS } from '../../data/drawings/kinds';
import { myPrimaryResource } from '../../data/positions/selectors';
import { useSelect } from '../../store/hooks';
import { copyToClipboard } from '../../ui/copyToClipboard';
import { DrawToolOptions } from '../bars/DrawToolOptions';
import { IconModal } from '../bars/IconModal';
import { AddressActions, MeasureHeader } from '../bars/toolHeaders';
import { handleAccept, handlePlaceIcon, handleUndo } from './drawingTools';
import type { ToolbarModule } from './modules';
import { getDirections, placeOf } from './people';
import { reverseGeocode } from './places';
import { handleTextSize, toggleColorPalette, toggleLineStylePalette, updateGridSize } from './style';
import { clearSelection, setActiveTool, toolOf, TOOL_TYPE, useToolbarState, type Toolbar } from './toolbar';

type Properties = { toolbar: Toolbar };

const DrawingBar = ({ toolbar }: Properties) => {
  const { penColor, gridSize, textSize } = useToolbarState(toolbar);
  return (
    <DrawToolOptions
      tool={toolOf(toolbar)}
      color={penColor}
      gridSize={gridSize}
      textSize={textSize}
      onColor={() => toggleColorPalette(toolbar)}
      onGridSize={() => updateGridSize(toolbar)}
      onLineStyle={(hasEndings) => toggleLineStylePalette(toolbar, hasEndings)}
      onTextSize={() => handleTextSize(toolbar)}
      onUndo={() => handleUndo(toolbar)}
      onAccept={() => handleAccept(toolbar)}
    />
  );
};

const IconBar = ({ toolbar }: Properties) => {
  const { currentIcon } = useToolbarState(toolbar);
  // An image is nowhere.
  const hasPlace = useSelect((now) => toolbar.host().type === 'map' && !!placeOf(myPrimaryResource(now)));
  return <IconModal currentIcon={currentIcon} enabled={hasPlace} onPlaceIcon={() => handlePlaceIcon(toolbar)} />;
};

/** What can be done with the place of the one who is selected. */
const PlaceBar = ({ toolbar }: Properties) => {
  const [feature] = useToolbarState(toolbar).selection;
  const device = useSelect(({ resources }) => resources[feature?.id]);
  // Comes after the hooks, which React needs in the same order on every render, also when nobody
  // is selected.
  if (!feature) return null;
  // The page told where they were when they were tapped.
  const [lon, lat] = placeOf(device) ?? feature.geometry.coordinates;
  return (
    <AddressActions
      onFindAddress={() => {
        // The place was read while rendering, so it outlives the selection that is cleared here.
        letGo(toolbar);
        void reverseGeocode(toolbar, [lon, lat]);
      }}
      onGetDirections={() => getDirections([lon, lat], feature.properties.label)}
      onCopy={() => copyToClipboard(formatLatLon(lat, lon))}
    />
  );
};

const { NAVIGATION, ICON, COORD, MEASURE } = TOOL_TYPE;

/**
 * Leaves the selection alone, unlike `letGo`, which empties it and goes back to selecting.
 */
const putAway = (toolbar: Toolbar) => setActiveTool(toolbar, TOOL_TYPE.PAN);
const letGo = (toolbar: Toolbar) => {
  setActiveTool(toolbar, TOOL_TYPE.SELECT);
  clearSelection(toolbar);
};
/**
 * Gives every kind of drawing the same value.
 */
const forDrawing = <Value,>(value: Value) => mapValues(KINDS, () => value);

/**
 * Entries after the spread win over those of the drawing kinds. A tool may have just one of the
 * two: `COORD` has no bar here, `ICON` and `MEASURE` nothing to do on leaving.
 */
export const toolBars: ToolbarModule = {
  bars: { ...forDrawing(DrawingBar), [ICON]: IconBar, [MEASURE]: MeasureHeader, [NAVIGATION]: PlaceBar },
  leave: { ...forDrawing(putAway), [COORD]: putAway, [NAVIGATION]: letGo },
};
