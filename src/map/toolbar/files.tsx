/*
 * Shows the file behind a marker. openFile keeps its jid in the toolbar state and drops the
 * selection, FileWindow shows the viewer as long as a jid is there, and closing it clears the jid
 * again.
 */
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import { useSelect } from '../../store/hooks';
import { featureModals } from '../../ui/modalRegistry';
import { clearSelection, useToolbarState, type Toolbar } from './toolbar';

const { FileViewer } = featureModals;

/** Opens what a marker stands for. */
export const openFile = (toolbar: Toolbar, jid: string) => {
  toolbar.set({ openFile: jid });
  clearSelection(toolbar);
};

/**
 * Needs a selection: its first entry gives the jid.
 */
export const handleFileOpen = (toolbar: Toolbar) => openFile(toolbar, toolbar.state().selection[0].id);

export const FileWindow = ({ toolbar }: { toolbar: Toolbar }) => {
  const { openFile: jid } = useToolbarState(toolbar);
  const set = useSelect(activeWorkspace);
  return jid ? <FileViewer jid={jid} set={set} container="share" onClose={() => toolbar.set({ openFile: undefined })} /> : null;
};
