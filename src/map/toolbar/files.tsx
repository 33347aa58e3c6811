import { objectRead } from '../../data/files/objectSlices';
import { QM_RAPID_SOS } from '../../data/files/objectTypes';
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import { dispatch, state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { featureModals } from '../../ui/modalRegistry';
import { clearSelection, useToolbarState, type Toolbar } from './toolbar';

const { FileViewer } = featureModals;

/** Opens what a marker stands for. */
export const openFile = (toolbar: Toolbar, jid: string) => {
  // A call for help that nobody has looked at yet stands out on the map.
  if (state().objects.get(jid)?.type === QM_RAPID_SOS) dispatch(objectRead(jid));
  toolbar.set({ openFile: jid });
  clearSelection(toolbar);
};

export const handleFileOpen = (toolbar: Toolbar) => openFile(toolbar, toolbar.state().selection[0].id);

export const FileWindow = ({ toolbar }: { toolbar: Toolbar }) => {
  const { openFile: jid } = useToolbarState(toolbar);
  const set = useSelect(activeWorkspace);
  return jid ? <FileViewer jid={jid} set={set} container="share" onClose={() => toolbar.set({ openFile: undefined })} /> : null;
};
