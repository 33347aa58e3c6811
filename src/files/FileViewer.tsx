import { useEffect, useEffectEvent, useState } from 'react';
import { setActiveWhiteBoard } from '../data/drawings/slices';
import { handleViewFile } from '../data/files/actions';
import { QM_SITREP, QM_TEAM_LIST, QM_WHITEBOARD } from '../data/files/objectTypes';
import type { ObjectRecord } from '../data/files/types';
import { setByJid } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { useIsOpen } from '../ui/useIsOpen';
import { openOutside } from './opening';
import { viewerOf, type ViewerProps } from './viewers';

/** These are screens; whoever has opened them is left. */
const SCREENS: Record<string, ((file: ObjectRecord) => void) | undefined> = {
  [QM_WHITEBOARD]: ({ jid }) => {
    dispatch(setActiveWhiteBoard(jid));
    dispatch(setRoute(ROUTES.imageWhiteboard));
  },
  [QM_TEAM_LIST]: ({ name, jid }) => void dispatch(setRoute(routeTo(ROUTES.teamList, [name, jid]))),
};

type Properties = Omit<ViewerProps, 'file' | 'set'> & { jid?: string | null; set?: SetRecord | string };

/** Opens one stored object, whatever it is, and tells when that is over. */
export const FileViewer = ({ jid, set: given, onClose, ...place }: Properties) => {
  const set = useSelect((state) => (typeof given === 'string' ? setByJid(state, given) : given));
  const stored = useSelect(({ objects }) => (jid ? objects.get(jid) : undefined));
  // The server gives a new report another name, and somebody may delete any: whoever is writing there goes on.
  const [opened] = useState(stored);
  const file = stored ?? (opened?.type === QM_SITREP ? opened : undefined);
  const known = file?.jid;
  const isOpen = useIsOpen();
  const open = useEffectEvent(async () => {
    if (!file) return;
    const [node] = file.nodes ?? [];
    if (node) dispatch(handleViewFile(node.owner, node.nodeId));
    const show = SCREENS[file.type];
    if (show) return show(file);
    if (viewerOf(file.type)) return;
    await openOutside(file);
    if (isOpen()) onClose();
  });
  useEffect(() => {
    if (known) void open();
  }, [known]);

  return file ? (viewerOf(file.type)?.({ file, set, onClose, ...place }) ?? null) : null;
};
