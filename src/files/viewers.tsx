/*
 * Chooses the window that shows an object, by its type. Some types belong to modals that other
 * features register, the rest to the media and PDF viewers of this folder. viewerOf returns a
 * render function or undefined, and the caller passes it the file, its surroundings and onClose,
 * which the views translate into the props of the window concerned.
 */
import type { ReactElement } from 'react';
import { AUDIO_TYPES, FEATURE_LAYER, PDF_TYPE, QM_GMS, QM_RAPID_SOS, QM_SITREP, VIDEO_TYPES } from '../data/files/objectTypes';
import type { NodeId, ObjectRecord } from '../data/files/types';
import type { SetRecord } from '../data/sets/types';
import { MediaPlayer } from '../ui/media/MediaPlayer';
import { featureModals, hasModal } from '../ui/modalRegistry';
import { alsoOnDemand, onDemand } from '../ui/onDemand';
import { WindowOnItsWay } from '../ui/OnItsWay';
import { fetchCharacterMaps, fetchPdfScripts } from './pdfDocument';
import { ViewerWindow } from './ViewerWindow';

export type ViewerProps = {
  file: ObjectRecord;
  set?: SetRecord;
  /** The folder in which it has been opened. */
  nodeId?: NodeId;
  container?: 'share' | 'archive';
  onClose: () => void;
};
type Viewer = (props: ViewerProps) => ReactElement;

/**
 * Video and audio share this window and differ in the noun that is handed to its frame.
 */
const Player = ({ file: { jid }, onClose, noun }: ViewerProps & { noun: string }) => (
  <ViewerWindow jid={jid} noun={noun} onClose={onClose}>
    <MediaPlayer jid={jid} />
  </ViewerWindow>
);
const showVideo: Viewer = (props) => <Player noun="common:nouns:video" {...props} />;
const showAudio: Viewer = (props) => <Player noun="common:nouns:audio" {...props} />;

/**
 * The scripts are awaited before the import, so they have finished loading by the time the
 * viewer's module is evaluated. WindowOnItsWay is handed over for the time until then.
 */
const PdfViewer = onDemand(async () => {
  await fetchPdfScripts();
  return (await import('./PdfViewer')).PdfViewer;
}, WindowOnItsWay);
alsoOnDemand(fetchCharacterMaps);

/**
 * Taken out once, when this module loads; the views below rely on viewerOf having asked hasModal
 * before one of them is rendered.
 */
const { SitrepModal, RapidSOSModal, GMS, FeatureLayerInfo } = featureModals;

/** The windows of other features, as soon as they have brought them. */
const BROUGHT: Record<string, { name: Parameters<typeof hasModal>[0]; view: Viewer } | undefined> = {
  [QM_SITREP]: {
    name: 'SitrepModal',
    // The rest carries set, nodeId and container on to the modal under their own names.
    view: ({ file, onClose, ...place }) => (
      <SitrepModal visible jid={file.jid} sitrepType={file.sitreptype ?? ''} onRequestClose={onClose} {...place} />
    ),
  },
  [QM_RAPID_SOS]: {
    name: 'RapidSOSModal',
    view: ({ file, onClose }) => <RapidSOSModal visible context={file.jid} onRequestClose={onClose} />,
  },
  [QM_GMS]: {
    name: 'GMS',
    view: ({ file, set, nodeId, onClose }) => <GMS visible jid={file.jid} setJid={set?.jid} nodeId={nodeId} onRequestClose={onClose} />,
  },
  [FEATURE_LAYER]: {
    name: 'FeatureLayerInfo',
    view: ({ file, onClose }) => <FeatureLayerInfo visible context={file.jid} onRequestClose={onClose} />,
  },
};

/**
 * Audio types are entered before video types, so a type found in both lists would get the video
 * player.
 */
const OWN = new Map<string, Viewer>([
  ...AUDIO_TYPES.map((type) => [type, showAudio] as const),
  ...VIDEO_TYPES.map((type) => [type, showVideo] as const),
  [PDF_TYPE, ({ file, onClose }) => <PdfViewer jid={file.jid} onRequestClose={onClose} />],
]);

/** The window in which the app itself shows a kind of object. */
export const viewerOf = (type: string): Viewer | undefined => {
  // A type listed in BROUGHT never falls back to OWN: until its modal is registered the answer is
  // undefined. The registry is asked on each call, so the same type can get a viewer later on.
  const brought = BROUGHT[type];
  return brought ? (hasModal(brought.name) ? brought.view : undefined) : OWN.get(type);
};
