import { useEffect, useEffectEvent, useState } from 'react';
import { noteOpened } from '../data/files/actions';
import { objectRead } from '../data/files/objectSlices';
import { QM_RAPID_SOS, QM_SITREP } from '../data/files/objectTypes';
import { slowWork } from '../data/view/slowWork';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { useIsOpen } from '../ui/useIsOpen';
import { wayOf, type ViewerProps } from './opening';

type Properties = Omit<ViewerProps, 'file'> & { jid: string };

const Viewer = ({ jid, onClose, ...place }: Properties) => {
  const stored = useSelect(({ objects }) => objects.get(jid));
  // The server gives a new report another name, and somebody may delete any: whoever is writing there goes on.
  const [opened] = useState(stored);
  const file = stored ?? (opened?.type === QM_SITREP ? opened : undefined);
  const isKnown = !!file;
  const isOpen = useIsOpen();
  const open = useEffectEvent(async () => {
    if (!file) return;
    dispatch(noteOpened(file));
    // A call for help that nobody has looked at yet stands out on the map.
    if (file.type === QM_RAPID_SOS) dispatch(objectRead(jid));
    const { leave } = wayOf(file);
    if (!leave) return;
    const work = async () => leave(file);
    // A conversation, which is no container, shows beside the file that it is on its way.
    await (place.container ? slowWork.follow(work) : work());
    if (isOpen()) onClose();
  });
  useEffect(() => {
    if (isKnown) void open();
  }, [isKnown]);

  return file ? (wayOf(file).window?.({ file, onClose, ...place }) ?? null) : null;
};

/** Opens one stored object, whatever it is, and tells when that is over. */
export const FileViewer = ({ jid, ...properties }: Omit<Properties, 'jid'> & { jid?: string | null }) =>
  jid ? <Viewer key={jid} jid={jid} {...properties} /> : null;
