/*
 * Opens web sockets for the app and tells what happens to them in events that carry the app's own
 * id. A socket is filed under its id once it is open; sending looks it up there, and a missing one
 * is answered with a failure and a close. Each also has an entry in http.lines that can destroy
 * it, and its first end takes it out of both.
 */
import { WebSocket } from 'ws';
import type { App } from '../app';
import type { Methods } from '../reactBridge';

export const sockets = ({ http, emit, device }: App): Record<string, Methods> => {
  const open = new Map<number, WebSocket>();
  const withSocket = (id: number, work: (socket: WebSocket) => void) => {
    const socket = open.get(id);
    if (socket) return work(socket);
    emit('websocketFailed', { id, message: 'client is null' });
    emit('websocketClosed', { id, code: 0, reason: 'client is null' });
  };

  return {
    WebSocketModule: {
      connect: (url: string, protocols: string[] | null, options: { headers?: Record<string, string> } | null, id: number) => {
        // Only the first two letters change, so ws: becomes http: and wss: becomes https:.
        const cookie = http.cookies.read(url.replace(/^ws/, 'http'));
        // The app's own headers come last and replace a cookie or origin spelled the same way.
        const headers = { ...(cookie && { cookie }), origin: new URL(url).origin.replace(/^ws/, 'http'), ...options?.headers };
        const socket = new WebSocket(url, protocols ?? [], { headers });
        // Only the first of its ends is told.
        let isOver = false;
        const end = (event: string, payload: object) => {
          if (!isOver) emit(event, { id, ...payload });
          isOver = true;
          open.delete(id);
          http.lines.delete(line);
        };
        const line = {
          destroy({ message }: Error) {
            // Told before the socket is torn down, so that the error or close which follows finds
            // isOver set.
            end('websocketFailed', { message });
            socket.terminate();
          },
        };
        http.lines.add(line);
        socket.on('open', () => {
          open.set(id, socket);
          emit('websocketOpen', { id, protocol: socket.protocol });
        });
        socket.on('message', (data: Buffer, isBinary) =>
          emit('websocketMessage', { id, type: isBinary ? 'binary' : 'text', data: data.toString(isBinary ? 'base64' : 'utf8') }),
        );
        socket.on('error', ({ message }) => end('websocketFailed', { message }));
        socket.on('close', (code, reason) => end('websocketClosed', { code, reason: String(reason) }));
        // Needs the error listener above: ending a socket that still connects makes it emit an
        // error, which Node throws when nobody listens.
        if (!device.isOnline) line.destroy(new Error('Unable to resolve host'));
      },
      send: (text: string, id: number) => withSocket(id, (socket) => socket.send(text)),
      sendBinary: (text: string, id: number) => withSocket(id, (socket) => socket.send(Buffer.from(text, 'base64'))),
      ping: (id: number) => withSocket(id, (socket) => socket.send(Buffer.alloc(0))),
      // Unlike sending, closing an id that is not open tells the app nothing.
      close: (code: number, reason: string | null, id: number) => open.get(id)?.close(code, reason ?? undefined),
      addListener: () => {},
      removeListeners: () => {},
    },
  };
};
