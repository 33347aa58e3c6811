import { useState, type ReactElement } from 'react';
import { objectMeta } from '../data/files/objects';
import { defaultLocation } from '../data/sets/workspaceSelectors';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { featureModals } from '../ui/modalRegistry';
import { BookmarkModal } from './BookmarkModal';
import { MoveWindow } from './MoveWindow';
import { NewReport, type Begun } from './NewReport';
import type { OpenFolder, Row } from './folder';

/** What lies over a folder: something new is being made, or something is being done with one of its files. */
export type Opened =
  { window: 'report'; begun: Begun } | { window: 'recorder' } | { window: 'link'; file?: Row } | { window: 'place' | 'move'; file: Row };
export type Open = (opened: Opened) => void;

const { AudioRecorderModal, CoordinateModal } = featureModals;

const PlaceWindow = ({ file: { jid }, onClose }: { file: Row; onClose: () => void }) => {
  const theme = useSelect((current) => current.theme);
  const [{ lon, lat }] = useState(() => defaultLocation(state()));
  const submit = (place: { longitude: number; latitude: number }) => dispatch(objectMeta(jid, { ...place, mappable: true }));
  return <CoordinateModal visible theme={theme} defaultValue={[lon, lat]} onSubmit={submit} onRequestClose={onClose} />;
};

type Properties = { opened: Opened; folder: OpenFolder; onClose: () => void };

export const FolderWindow = ({ opened, folder: now, onClose }: Properties): ReactElement => {
  // What has been begun in a folder stays there, wherever a push leads the list.
  const [folder] = useState(now);
  const { container, nodeId, rootNodeId } = folder;
  switch (opened.window) {
    case 'report':
      return <NewReport begun={opened.begun} folder={folder} onClose={onClose} />;
    case 'recorder':
      return <AudioRecorderModal visible nodeId={nodeId} containerType={container} onClose={onClose} />;
    case 'link':
      return <BookmarkModal folder={folder} file={opened.file} onClose={onClose} />;
    case 'place':
      return <PlaceWindow file={opened.file} onClose={onClose} />;
    case 'move':
      return <MoveWindow file={opened.file} rootNodeId={rootNodeId} onClose={onClose} />;
  }
};
