/*
 * Takes in files in three ways: as a plain form, as a resumable tus upload for a session, and as a
 * resumable upload for a token, which a client can follow by its ticket. In each case keep
 * receives the finished file and returns its url. Both tus servers write through one CountingStore
 * and share two maps: urls leads from an upload's id to its url, and tickets holds what the status
 * route reports.
 */
import { FileStore } from '@tus/file-store';
import { Server } from '@tus/server';
import busboy from 'busboy';
import type { Request, Response } from 'express';
import { createWriteStream } from 'node:fs';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { randomUUID } from 'node:crypto';
import { requireSession, type Feature } from '../routing';
import { sessionsOf } from '../push';
import { keep, storage } from '../storage';
import type { World } from '../world';
import { element } from '../xml';
import { userOfToken } from './logIn';

const PROGRAMS = /\.(exe|msi|bat|cmd|apk|scr)$/i;
const NO_PROGRAMS = 'Programs cannot be stored here';

/** One file in one form. */
const receiveForm = (request: Request, response: Response) => {
  // busboy takes names in a form for latin1 unless told otherwise, which would garble letters
  // outside ASCII.
  const form = busboy({ headers: request.headers, defParamCharset: 'utf8' });
  let stored: Promise<string> | undefined;
  form.on('file', (_field, content, { filename }) => {
    const path = join(storage(), randomUUID());
    // The content has to be consumed whatever the file is called, because busboy does not get to
    // 'close' while a file stream is left unread.
    const received = pipeline(content, createWriteStream(path));
    stored = received.then(() => {
      if (PROGRAMS.test(filename ?? '')) throw new Error(NO_PROGRAMS);
      return keep({ path }, filename ?? '');
    });
    // The promise may fail before 'close' comes to await it, and Node would treat that as an
    // unhandled rejection. The await below still receives the error.
    stored.catch(() => undefined);
  });
  form.on('close', async () => {
    try {
      const url = await (stored ?? Promise.reject(new Error('There is no file in this form')));
      response.json({ success: true, data: { url } });
    } catch (error) {
      response.status(400).json({ success: false, reason: (error as Error).message });
    }
  });
  // Whoever has cut the connection gets no answer.
  form.on('error', () => request.destroy());
  request.pipe(form);
};

/** Counts what has come in: a client should not send everything again after each cut. */
class CountingStore extends FileStore {
  constructor(
    private readonly world: World,
    directory: string,
  ) {
    super({ directory });
  }

  override write(content: Readable, id: string, offset: number) {
    // Pieces sent twice count twice: a file of 1000 bytes cut after 600 adds up to 1000 if the
    // client resumes there, but to 1600 if it starts again.
    content.on('data', (piece: Buffer) => (this.world.received += piece.length));
    return super.write(content, id, offset);
  }
}

const DIRECT = '/api/objects/upload_resumable';
const PROXY = '/api/objects/upload_resumable_v2';

export const uploads: Feature = {
  mount: (app, world) => {
    const store = new CountingStore(world, join(storage(), 'resumable'));
    const urls = new Map<string, string>();
    /** Ticket → what the proxy knows of that upload. */
    const tickets = new Map<string, { url: string; finished: boolean; error: string }>();

    const create = (path: string, onFinish: (id: string, ticket: string | null, user: string) => void = () => {}) =>
      new Server({
        path,
        datastore: store,
        relativeLocation: true,
        onUploadCreate: async (request, { metadata }) => {
          // Checked on creation, before any content arrives. The tus server turns a thrown object
          // with status_code and body into its answer.
          if (PROGRAMS.test(metadata?.filename ?? ''))
            throw { status_code: 415, body: JSON.stringify({ success: false, reason: NO_PROGRAMS }) };
          const ticket = request.headers.get('ticket-id');
          // Entered at the start, so that the status route can report an unfinished upload.
          if (ticket) tickets.set(ticket, { url: '', finished: false, error: '' });
          return {};
        },
        onUploadFinish: async (request, { id, metadata }) => {
          // Has to come before onFinish, because the proxy's callback reads the url from this map.
          urls.set(id, keep({ path: join(store.directory, id) }, metadata?.filename ?? ''));
          onFinish(id, request.headers.get('ticket-id'), request.headers.get('authorization') ?? '');
          return {};
        },
      });

    const direct = create(DIRECT);
    const proxy = create(PROXY, async (id, ticket, authorization) => {
      if (!ticket) return;
      const url = urls.get(id)!;
      // Set before the wait for the user, so the status is right even if the notice goes out later
      // or no session is there to get it.
      tickets.set(ticket, { url, finished: true, error: '' });
      const notice = element(
        'message',
        { xmlns: 'jabber:client' },
        element('file_upload', { id: ticket, url, state: 'finished', error: '' }),
      );
      const user = await userOfToken(authorization);
      sessionsOf(world, [`${user}@${world.domain}`]).forEach((session) => session.send?.(notice.xml));
    });

    const requireToken = async (request: Request, response: Response, next: () => void) => {
      if (await userOfToken(request.headers.authorization ?? '')) next();
      else response.status(401).type('text/plain').send('Please log in.\n');
    };

    app.post('/api/objects/upload/', requireSession(world), receiveForm);
    app.get(`${DIRECT}/:id`, requireSession(world), (request, response, next) => {
      // Express also sends HEAD requests to a get route, but a tus client uses HEAD to ask for its
      // offset, so those go on to the tus server. This route must stand before the app.all below,
      // which would take GET as well.
      if (request.method === 'HEAD') return next();
      const url = urls.get(String(request.params.id));
      if (url) response.json({ success: true, data: { url } });
      else response.status(404).json({ success: false, reason: 'There is no such upload' });
    });
    app.all(`${DIRECT}{/*id}`, requireSession(world), (request, response) => direct.handle(request, response));
    app.all(`${PROXY}{/*id}`, requireToken, (request, response) => proxy.handle(request, response));
    app.get('/api/objects/upload_status/', requireToken, (request, response) => {
      // Makes a list whether ticket_id is missing, given once or repeated. Unknown tickets are
      // simply absent from the answer.
      const asked = [request.query.ticket_id ?? []].flat().map(String);
      response.json({ uploads: asked.flatMap((ticket_id) => (tickets.has(ticket_id) ? [{ ticket_id, ...tickets.get(ticket_id) }] : [])) });
    });
  },
};
