/*
 * Maps each kind of object to the way it is opened: a window inside the app, or a function that
 * leads to a screen, an address or another program. wayOf looks the type up in WAYS. A caller
 * renders the window with ViewerProps, or calls leave with the file; a way has one of the two,
 * never both. Failures to open show as flash messages.
 */
import type { ReactElement } from 'react';
import { flashMessage } from '../core/flashMessage';
import { setActiveWhiteBoard } from '../data/drawings/slices';
import * as types from '../data/files/objectTypes';
import type { NodeId, ObjectRecord } from '../data/files/types';
import { openUri } from '../data/links/open';
import type { SetRecord } from '../data/sets/types';
import { failureText } from '../data/transfers/failure';
import { openObject } from '../data/transfers/objectFiles';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { i18n } from '../i18n';
import { dispatch } from '../store/access';
import { MediaPlayer } from '../ui/media/MediaPlayer';
import { featureModals } from '../ui/modalRegistry';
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

/** The app has a window for some kinds; others lead to a screen, to an address or to another program. */
type Way = { window: (props: ViewerProps) => ReactElement; leave?: never } | { window?: never; leave: (file: ObjectRecord) => unknown };

/**
 * One window function serves all kinds of a list; only the noun differs between sound and film.
 */
const inPlayer = (noun: string, kinds: string[]) => {
  const window = ({ file: { jid }, onClose }: ViewerProps) => (
    <ViewerWindow jid={jid} noun={noun} onClose={onClose}>
      <MediaPlayer jid={jid} />
    </ViewerWindow>
  );
  return Object.fromEntries(kinds.map((kind) => [kind, { window }]));
};

const PdfViewer = onDemand(async () => {
  // The scripts must be there before the viewer: pdfDocument writes them into its page as they
  // stand when it is called, and they start out empty.
  await fetchPdfScripts();
  return (await import('./PdfViewer')).PdfViewer;
}, WindowOnItsWay);
// Kept out of the loader above, so that opening a PDF does not wait for the maps.
alsoOnDemand(fetchCharacterMaps);

const { SitrepModal, RapidSOSModal, GMS, FeatureLayerInfo } = featureModals;

const showBoard = (jid: string) => {
  // The board is made active before the route changes, so the screen does not open on the previous
  // one.
  dispatch(setActiveWhiteBoard(jid));
  dispatch(setRoute(ROUTES.imageWhiteboard));
};

const followLink = async (address?: string | null) => {
  if (!address) flashMessage(i18n.t('common:err:sorrySomethingWrong'));
  else if (!(await openUri(address))) flashMessage(i18n.t('common:msg:unsupportedAction'));
};

/**
 * The catch turns a failed opening into a message, so whoever calls leave has no rejection to
 * handle.
 */
const inAnotherProgram: Way = {
  leave: (object) => openObject({ object }).catch((error) => flashMessage(failureText(error))),
};

/**
 * Video is spread after audio because later keys win: a kind in both lists gets the video noun.
 */
const WAYS = types.forKinds<Way>({
  // One container for films also names sounds.
  ...inPlayer('common:nouns:audio', types.AUDIO_TYPES),
  ...inPlayer('common:nouns:video', types.VIDEO_TYPES),
  [types.PDF_TYPE]: { window: ({ file, onClose }) => <PdfViewer jid={file.jid} onRequestClose={onClose} /> },
  [types.QM_SITREP]: {
    // The rest holds set, nodeId and container; a field added to ViewerProps would reach
    // SitrepModal too.
    window: ({ file, onClose, ...place }) => (
      <SitrepModal visible jid={file.jid} sitrepType={file.sitreptype ?? ''} onRequestClose={onClose} {...place} />
    ),
  },
  [types.QM_RAPID_SOS]: { window: ({ file, onClose }) => <RapidSOSModal visible context={file.jid} onRequestClose={onClose} /> },
  [types.QM_GMS]: {
    window: ({ file, set, nodeId, onClose }) => <GMS visible jid={file.jid} setJid={set?.jid} nodeId={nodeId} onRequestClose={onClose} />,
  },
  [types.FEATURE_LAYER]: { window: ({ file, onClose }) => <FeatureLayerInfo visible context={file.jid} onRequestClose={onClose} /> },
  [types.QM_WHITEBOARD]: { leave: ({ jid }) => showBoard(jid) },
  [types.QM_TEAM_LIST]: { leave: ({ name, jid }) => dispatch(setRoute(routeTo(ROUTES.teamList, [name, jid]))) },
  [types.BOOKMARK]: { leave: ({ bookmark_url }) => followLink(bookmark_url) },
  [types.QM_WEBCAM]: { leave: ({ uri }) => followLink(uri) },
  [types.QM_TRANSCRIPT]: inAnotherProgram,
});

/**
 * A type without an entry is handed to another program, so this always gives a way.
 */
export const wayOf = ({ type }: ObjectRecord) => WAYS.get(type) ?? inAnotherProgram;
