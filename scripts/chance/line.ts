import { setTimeout as sleep } from 'node:timers/promises';
import { WebSocket as Socket } from 'ws';
import { createListeners } from '../../src/platform/subscription';

/** What becomes of the next requests of a phone. */
export type Trouble = 'late' | 'lost' | 'unanswered' | 'refused' | 'broken' | 'foreign';

/** These change nothing, or a refusal would mean something else. */
const READS = /^\/(user\/|settings|sysadmin\/|api\/(requestItems|session\/|task_status|objects\/(team_list$|sitreptype|featureslayer)))/;
const isWrite = ({ method, url }: Request) => method === 'POST' && !READS.test(new URL(url).pathname);

const PAGE = '<!doctype html><title>Welcome to our hotel</title>';
/** The answers that do not come from the server's own work. */
const ANSWERS: Partial<Record<Trouble, () => Response>> = {
  refused: () => Response.json({ success: false, reason: 'Not today' }, { status: 403 }),
  broken: () => Response.json({ success: false, reason: 'Out of order' }, { status: 503 }),
  foreign: () => new Response(PAGE, { headers: { 'Content-Type': 'text/html' } }),
};

const failure = () => new TypeError('Failed to fetch');

/** What a phone has said, and whether the server agreed. */
type Heard = { said: string; isAccepted: boolean };

/** A phone's way to the network, whether its app runs or not. */
export const createLine = (heard: (answer: Heard) => void) => {
  const returned = createListeners<void>();
  const [requests, sockets] = [new Set<() => void>(), new Set<() => void>()];
  let state: 'open' | 'closed' | 'silent' = 'open';
  let troubles: { trouble: Trouble; times: number }[] = [];

  const cut = () => {
    for (const end of [...requests, ...sockets]) end();
    requests.clear();
  };
  const take = (request: Request) => {
    const found = troubles.find(({ trouble }) => trouble !== 'refused' || isWrite(request));
    if (found && --found.times <= 0) troubles = troubles.filter((other) => other !== found);
    return found?.trouble;
  };
  const answerTo = async (request: Request) => {
    const said = request.method === 'POST' ? await request.clone().text() : '';
    const trouble = take(request);
    if (trouble === 'lost') throw failure();
    const response = ANSWERS[trouble!]?.() ?? (await fetch(request));
    // An answer comes whole or not at all.
    const hasBody = response.status !== 204 && request.method !== 'HEAD';
    const body = hasBody ? Buffer.from(await response.arrayBuffer()) : null;
    if (trouble === 'late') await sleep(1500);
    if (trouble === 'unanswered') throw failure();
    const isRefused = (response.status >= 400 && response.status < 500) || body?.includes('"success":false');
    if (response.status < 500 && trouble !== 'foreign') heard({ said, isAccepted: !isRefused });
    return new Response(body, response);
  };

  return {
    isOpen: () => state !== 'closed',
    isSilent: () => state === 'silent',
    /** Tells when a network has been found. */
    returned,
    requests,
    sockets,
    /** Whatever is under way breaks off. */
    cut,
    addTrouble: (trouble: Trouble, times: number) => void troubles.push({ trouble, times }),
    /** Into a tunnel. The phone notices at once, or only by the silence. */
    lose: (silently: boolean) => {
      state = silently ? 'silent' : 'closed';
      if (!silently) cut();
    },
    restore: () => {
      const wasClosed = state === 'closed';
      state = 'open';
      troubles = [];
      cut();
      if (wasClosed) returned.emit();
    },
    send: (request: Request) =>
      new Promise<Response>((resolve, reject) => {
        const end = () => reject(failure());
        if (state === 'closed' || request.signal.aborted) return end();
        requests.add(end);
        // Whoever waits no longer gets no answer, and what was said so far may never be read to its end.
        request.signal.addEventListener('abort', () => requests.delete(end) && end());
        if (state === 'silent') return undefined;
        const settle = (tell: () => void) => {
          if (state === 'silent') return;
          requests.delete(end);
          tell();
        };
        return void answerTo(request).then(
          (response) => settle(() => resolve(response)),
          (error) => settle(() => reject(error)),
        );
      }),
  };
};
export type Line = ReturnType<typeof createLine>;

type Event = { data?: string };

/** The sockets of an app on such a line. */
export const socketsOn = (line: Line) =>
  class PhoneSocket {
    static readonly OPEN = Socket.OPEN;
    private readonly socket: Socket;
    onopen?: (event: Event) => void;
    onmessage?: (event: Event) => void;
    onerror?: (event: Event) => void;
    onclose?: (event: Event) => void;

    constructor(url: string) {
      const socket = (this.socket = new Socket(url));
      const end = () => socket.terminate();
      const tell = (name: 'onopen' | 'onmessage' | 'onerror' | 'onclose', event: Event = {}) => {
        if (!line.isSilent()) this[name]?.(event);
      };
      socket.onopen = () => tell('onopen');
      socket.onmessage = ({ data }) => tell('onmessage', { data: String(data) });
      socket.onerror = () => tell('onerror');
      socket.onclose = () => {
        line.sockets.delete(end);
        tell('onclose');
      };
      line.sockets.add(end);
      if (!line.isOpen()) end();
    }
    get readyState() {
      return this.socket.readyState;
    }
    send(text: string) {
      if (!line.isSilent()) this.socket.send(text);
    }
    /** A dead link does not tell that it has been closed. */
    close() {
      if (!line.isSilent()) this.socket.close();
    }
  };
