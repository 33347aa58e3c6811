import { getCachedImage } from '../../data/files/imageCache';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { ApiEndpoints } from '../../net/endpoints';
import { buildEndpoint } from '../../net/servers';
import { dispatch } from '../../store/access';
import { isNotEmpty } from '../../ui/validators';
import { setActiveTool, TOOL_TYPE, type Toolbar } from './toolbar';

/** An icon of the department's palette. */
export type PaletteIcon = { file_name: string };

export const iconAddress = (name: string) => buildEndpoint(ApiEndpoints.WHITEBOARD_ICON + name);

/** A text is typed first, and then put where the finger taps. */
export const handleChangeTool = (toolbar: Toolbar, tool: string) => {
  if (tool !== TOOL_TYPE.TEXT) return setActiveTool(toolbar, tool);
  const onSubmit = (text: string) => {
    toolbar.call('setText', text);
    setActiveTool(toolbar, tool);
    return true;
  };
  const label = i18n.t('wb:addTextAnnotation');
  dispatch(showModal({ type: 'input', label, value: '', clearText: true, validators: [isNotEmpty], onSubmit }));
};

export const handleTogglePanSelect = (toolbar: Toolbar) =>
  setActiveTool(toolbar, toolbar.state().currentTool === TOOL_TYPE.SELECT ? TOOL_TYPE.PAN : TOOL_TYPE.SELECT);

export const convertToTransform = (toolbar: Toolbar) => setActiveTool(toolbar, TOOL_TYPE.TRANSFORM);

export const toggleAnnotations = (toolbar: Toolbar) =>
  toolbar.set({ showAnnotations: !toolbar.state().showAnnotations, showIconPalette: false });

export const toggleIconPalette = (toolbar: Toolbar) =>
  toolbar.set({ showIconPalette: !toolbar.state().showIconPalette, showAnnotations: false });

export const onSelectIcon = (toolbar: Toolbar, { file_name: name }: PaletteIcon) => {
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

export const handleUndo = (toolbar: Toolbar) => toolbar.call('removeLastPoint');

export const handleAccept = (toolbar: Toolbar) => {
  toolbar.call('finishDrawing');
  setActiveTool(toolbar, TOOL_TYPE.PAN);
};
