import { first, type Document } from '../core/xml';
import { all, attribute, type Handler } from '../net/xmpp/elements';
import { setSystemOffset } from '../net/xmpp/time';
import { CrashReporter } from '../platform/crash';
import { dispatch } from '../store/access';
import { alarmForMissedCalls } from './alerts/alarms';
import { messagingHandler, quickTextHandler } from './chat/frames';
import { featureHandler, isWhiteboard } from './drawings/frames';
import { objectHandler, retractsHandler } from './files/frames';
import { integrationHandler, locationHandler, metadataHandler } from './positions/frames';
import { push } from './pushes';
import { sitrepHandler } from './reports/frames';
import { affiliationHandler, invitationHandler, profilesHandler } from './sets/frames';
import { presenceHandler, vigilanceHandler } from './sets/presenceFrames';
import { fileUploadHandler } from './transfers/frames';

/** Several may act on one frame. */
const HANDLERS: Handler[] = [
  integrationHandler,
  messagingHandler,
  quickTextHandler,
  profilesHandler,
  affiliationHandler,
  invitationHandler,
  retractsHandler,
  objectHandler,
  featureHandler,
  locationHandler,
  presenceHandler,
  sitrepHandler,
  vigilanceHandler,
  metadataHandler,
];
/** Other people write what is drawn: nothing in it may pass for a profile or a position. */
const DRAWING_HANDLERS: Handler[] = [retractsHandler, featureHandler];

/** Outside services of the server answer, come or go. */
const taskHandler = (frame: Document, domain: string) => {
  for (const message of all(frame, 'message')) {
    if (attribute(message, 'from') !== `integration.${domain}` || !message.textContent) continue;
    const { data, type } = JSON.parse(message.textContent);
    const id = attribute(message, 'seq');
    if (id) push('task', { id, result: data });
    else if (type === 'new_integration' || type === 'remove_integration') push('integration', { integration: data, change: type });
  }
};

/** The answer to the question for the server's time. */
const timeHandler = (frame: Document, asked: number) => {
  const answer = first(frame, 'iq');
  const time = answer && first(answer, 'utc');
  if (!time) return;
  setSystemOffset(asked, Date.parse(time.textContent ?? ''));
  // How old a missed call for help is has been told by the phone's own clock until now.
  dispatch(alarmForMissedCalls());
};

const readFrame = (frame: Document, domain: string, timeRequested: number) => {
  const items = first(frame, 'items');
  const node = attribute(items, 'node');
  if (!isWhiteboard(node)) {
    taskHandler(frame, domain);
    fileUploadHandler(frame);
  }
  if (!items) timeHandler(frame, timeRequested);
  else for (const handle of isWhiteboard(node) ? DRAWING_HANDLERS : HANDLERS) handle(items, node);
};

/** A frame that makes no sense is given up where it fails. The connection lives on. */
export const handleFrame = (frame: Document, domain: string, timeRequested: number) => {
  try {
    readFrame(frame, domain, timeRequested);
  } catch (error) {
    CrashReporter.report(error);
  }
};
