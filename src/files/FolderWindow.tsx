/*
 * Chooses the window that lies over a folder from the kind in Opened, and gives it the file or the
 * folder it works on. Placing and copying are handled here by small wrappers that turn the answer
 * of a shared modal into a dispatch; the other kinds go straight to their own window. The open
 * window lives in the caller's state, so each of them ends by calling onClose.
 */
import { useState, type ReactElement } from 'react';
import { useTranslation } from 'react-i18next';
import { ACTION } from '../data/files/actionRules';
import { getFileName } from '../data/files/fileNames';
import { objectMeta } from '../data/files/objects';
import type { SetRecord } from '../data/sets/types';
import { defaultLocation } from '../data/sets/workspaceSelectors';
import { FileIcons } from '../icons/files';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { featureModals } from '../ui/modalRegistry';
import { BookmarkModal } from './BookmarkModal';
import { copyTo } from './moving';
import { MoveWindow } from './MoveWindow';
import { canBring } from './targets';
import { NewReport, type Begun } from './NewReport';
import type { OpenFolder, Row } from './folder';

/** What lies over a folder: something new is being made, or something is being done with one of its files. */
export type Opened =
  | { window: 'report'; begun: Begun }
  | { window: 'recorder' }
  | { window: 'link'; file?: Row }
  | { window: 'place' | 'share' | 'copy' | 'move'; file: Row };
export type Open = (opened: Opened) => void;

const { AudioRecorderModal, CoordinateModal, SelectRecipient, ShareSettings } = featureModals;

/**
 * The starting point is worked out once, on the first render, so a change to the file's record
 * does not move it while the window is open. Confirming writes the coordinates and the mappable
 * flag in a single objectMeta.
 */
const PlaceWindow = ({ file: { jid, longitude, latitude }, onClose }: { file: Row; onClose: () => void }) => {
  const theme = useSelect((current) => current.theme);
  // Who only looks where a file is, and confirms, leaves it there.
  const [{ lon, lat }] = useState(() => (longitude && latitude ? { lon: longitude, lat: latitude } : defaultLocation(state())));
  const submit = (place: { longitude: number; latitude: number }) => dispatch(objectMeta(jid, { ...place, mappable: true }));
  // The modal takes its start as a pair with the longitude first, but hands the result back by
  // name.
  return <CoordinateModal visible theme={theme} defaultValue={[lon, lat]} onSubmit={submit} onRequestClose={onClose} />;
};

/**
 * Only sets are offered, not users. The modal asks which ones to disable, so the answer of
 * canBring is turned round: a set into which this file may not be copied cannot be chosen.
 */
const CopyWindow = ({ file, onClose }: { file: Row; onClose: () => void }) => {
  const { t } = useTranslation();
  const copy = (jid: string) => {
    // The copying is started and not awaited; the window closes at once and the work goes on
    // without it.
    void dispatch(copyTo(file, jid));
    onClose();
  };
  return (
    <SelectRecipient
      visible
      title={`${t('common:actions:copy')} "${getFileName(file)}"`}
      titleIcon={FileIcons.copyIcon()}
      users={false}
      disableFn={(set: SetRecord) => !canBring(file, set, [ACTION.COPY])}
      onSelect={copy}
      onRequestClose={onClose}
    />
  );
};

type Properties = { opened: Opened; folder: OpenFolder; onClose: () => void };

export const FolderWindow = ({ opened, folder: now, onClose }: Properties): ReactElement => {
  // What has been begun in a folder stays there, wherever a push leads the list.
  const [folder] = useState(now);
  const { container, nodeId, rootNodeId } = folder;
  // With strict null checks, the declared ReactElement result makes the compiler demand a case for
  // every kind in Opened. Inside a case the type is narrowed, which is why begun and file can be
  // read without a check.
  switch (opened.window) {
    case 'report':
      return <NewReport begun={opened.begun} folder={folder} onClose={onClose} />;
    case 'recorder':
      return <AudioRecorderModal visible nodeId={nodeId} containerType={container} onClose={onClose} />;
    case 'link':
      return <BookmarkModal folder={folder} file={opened.file} onClose={onClose} />;
    case 'place':
      return <PlaceWindow file={opened.file} onClose={onClose} />;
    case 'share':
      return <ShareSettings visible object={opened.file} onRequestClose={onClose} />;
    case 'copy':
      return <CopyWindow file={opened.file} onClose={onClose} />;
    case 'move':
      return <MoveWindow file={opened.file} rootNodeId={rootNodeId} onClose={onClose} />;
  }
};
