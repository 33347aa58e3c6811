/*
 * Carries out what is tapped among the drawing tools: a tool is picked, a text asked for, an icon
 * chosen or put down, a line shortened or finished. What has been chosen is kept in the toolbar
 * state, while toolbar.call tells the page what to do with it. An icon has to be chosen by
 * onSelectIcon before handlePlaceIcon does anything, because the latter reads currentIcon from
 * that state.
 */
import { updateFeatures } from '../../data/drawings/actions';
import { kindOf, WRITINGS } from '../../data/drawings/kinds';
import { randomString } from '../../data/drawings/randomString';
import { getCachedImage } from '../../data/files/imageCache';
import { myPrimaryResource } from '../../data/positions/selectors';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { ApiEndpoints } from '../../net/endpoints';
import { buildEndpoint } from '../../net/servers';
import { dispatch, state } from '../../store/access';
import { isNotEmpty } from '../../ui/validators';
import { drawOnPage, handleDrawn } from './editing';
import { placeOf } from './people';
import { setActiveTool, TOOL_TYPE, type Toolbar } from './toolbar';

/** An icon of the department's palette. */
type PaletteIcon = { file_name: string };

const iconAddress = (name: string) => buildEndpoint(ApiEndpoints.WHITEBOARD_ICON + name);

/** A text is typed first, and then put where the finger taps. */
export const handleChangeTool = (toolbar: Toolbar, tool: string) => {
  if (!WRITINGS.has(tool)) return setActiveTool(toolbar, tool);
  const onSubmit = (text: string) => {
    // The page gets the words before the tool becomes active, so a tap that follows finds them
    // there.
    toolbar.call('setText', text);
    setActiveTool(toolbar, tool);
    return true;
  };
  const label = i18n.t('wb:addTextAnnotation');
  dispatch(showModal({ type: 'input', label, value: '', clearText: true, validators: [isNotEmpty], onSubmit }));
};

export const handleTogglePanSelect = (toolbar: Toolbar) =>
  setActiveTool(toolbar, toolbar.state().currentTool === TOOL_TYPE.SELECT ? TOOL_TYPE.PAN : TOOL_TYPE.SELECT);

/** Gives the selected drawing handles, or takes them away again. */
export const convertToTransform = (toolbar: Toolbar) =>
  setActiveTool(toolbar, toolbar.state().currentTool === TOOL_TYPE.TRANSFORM ? TOOL_TYPE.SELECT : TOOL_TYPE.TRANSFORM);

/**
 * The annotations and the icon palette share the room: whichever is toggled, the other one is
 * closed.
 */
export const toggleAnnotations = (toolbar: Toolbar) =>
  toolbar.set({ showAnnotations: !toolbar.state().showAnnotations, showIconPalette: false });

export const toggleIconPalette = (toolbar: Toolbar) =>
  toolbar.set({ showIconPalette: !toolbar.state().showIconPalette, showAnnotations: false });

export const onSelectIcon = (toolbar: Toolbar, { file_name: name }: PaletteIcon) => {
  // The address is also the key under which the picture is handed to the page, and setIcon below
  // names the icon by it.
  const address = iconAddress(name);
  // Not waited for: the page draws the icon as soon as it has its picture.
  getCachedImage('mapIcon', name, address).then(
    (image) => toolbar.host().addIconData({ [address]: image }),
    () => undefined,
  );
  toolbar.set({ currentIcon: name });
  setActiveTool(toolbar, TOOL_TYPE.ICON);
  toolbar.call('setIcon', address);
};

/** Puts the icon where I am. */
export const handlePlaceIcon = (toolbar: Toolbar) => {
  const place = placeOf(myPrimaryResource(state()));
  const { currentIcon: iconName } = toolbar.state();
  if (!place || !iconName) return;
  const [id, icon] = [randomString(), iconAddress(iconName)];
  const properties = { type: TOOL_TYPE.ICON, color: '0000FF', fill: '00000000', uri: icon, icon, iconName, selectable: true };
  // The order counts: drawOnPage and handleDrawn both read the drawing from the store, so it must
  // be kept there first. Without it nothing would be drawn and the undo step would be empty.
  dispatch(updateFeatures(toolbar.host().jid, [{ id, geometry: { type: 'Point', coordinates: place }, properties }]));
  drawOnPage(toolbar, [id]);
  handleDrawn(toolbar, id);
  toolbar.call('panToCoordinates', place);
  // While stamping, the icon tool stays active for the next one; otherwise the new icon is
  // selected at once.
  if (state().whiteboards.isStamping) return;
  setActiveTool(toolbar, TOOL_TYPE.SELECT);
  toolbar.call('selectFeatureById', id);
};

export const handleUndo = (toolbar: Toolbar) => toolbar.call('removeLastPoint');

export const handleAccept = (toolbar: Toolbar) => {
  toolbar.call('finishDrawing');
  // In a browser the page has answered by now, and the line is held.
  if (kindOf(toolbar.state().currentTool)?.made === 'taps') setActiveTool(toolbar, TOOL_TYPE.PAN);
};
