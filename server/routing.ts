import express, { type Express, type Request, type RequestHandler, type Response } from 'express';
import type { Server } from 'node:https';
import { setTimeout as sleep } from 'node:timers/promises';
import type { WebSocket } from 'ws';
import type { Jid, Session, World } from './world';

export interface OpenCall {
  world: World;
  /** The form of a POST, the query of a GET. */
  fields: URLSearchParams;
  body: string;
  request: Request;
  response: Response;
}
export interface Call extends OpenCall {
  session: Session;
  user: Jid;
}

/** A record is sent as JSON beside `success`, a text as it stands. */
export type Reply = string | object | void;
type Routes<C> = Record<string, (call: C) => Reply | Promise<Reply>>;

/** What one feature answers, by method and path. Only `open` routes can be asked without a log-in. */
export interface Feature {
  open?: Routes<OpenCall>;
  routes?: Routes<Call>;
  /** By path; a socket comes without a log-in and has to prove itself. */
  sockets?: Record<string, (world: World, socket: WebSocket) => void>;
  /** For what is no form and no record: uploads, pages, other people's middleware. */
  mount?: (app: Express, world: World) => void;
  /** For a protocol that brings a server of its own, which takes what comes under its path. Gives what ends it. */
  attach?: (server: Server, world: World) => () => void;
}

class Refusal extends Error {
  constructor(
    reason: string,
    readonly details: object,
    readonly status: number,
  ) {
    super(reason);
  }
}

/** Ends a request with the server's own words. Handlers check everything before they change anything. */
export function refuse(reason: string, details: object = {}, status = 400): never {
  throw new Refusal(reason, details, status);
}

export const text = (fields: URLSearchParams, name: string) => fields.get(name) || refuse(`"${name}" is missing`);

export const json = <T>(source: string, isRight: (value: unknown) => boolean = isRecord): T => {
  let value: unknown;
  try {
    value = JSON.parse(source);
  } catch {
    refuse('This is no JSON');
  }
  return isRight(value) ? (value as T) : refuse('This JSON has another form than expected');
};
export const isRecord = (value: unknown): value is Record<string, unknown> => !!value && typeof value === 'object' && !Array.isArray(value);
export const isTexts = (value: unknown): value is string[] => Array.isArray(value) && value.every((entry) => typeof entry === 'string');
export const isRecords = (value: unknown): value is Record<string, unknown>[] => Array.isArray(value) && value.every(isRecord);

const sessionOf = (world: World, request: Request) =>
  world.sessions.get(/(?:^|; *)session=([^;]*)/.exec(request.headers.cookie ?? '')?.[1] ?? '');

/** What a failed handler tells the client: its refusal, or that the server itself is at fault. */
export const failure = (error: unknown) => {
  if (error instanceof Refusal) return { status: error.status, reply: { success: false, reason: error.message, ...error.details } };
  console.error(error);
  return { status: 500, reply: { success: false, reason: 'The server made a mistake' } };
};

// Plain text: a refusal with a reason would make a client drop what it has queued.
const askForLogIn = (response: Response) => void response.status(401).type('text/plain').send('Please log in.\n');

/** What comes behind it finds the user in `response.locals`. */
export const requireSession =
  (world: World): RequestHandler =>
  (request, response, next) => {
    const session = sessionOf(world, request);
    if (!session) return askForLogIn(response);
    response.locals.user = session.user;
    next();
  };

const answer = async (response: Response, handle: () => Reply | Promise<Reply>) => {
  const { status, reply } = await Promise.resolve()
    .then(handle)
    .then((result) => ({ status: 200, reply: typeof result === 'string' ? result : { success: true, ...result } }), failure);
  if (response.locals.delay) await sleep(response.locals.delay);
  if (response.locals.isLost) return void response.socket?.destroy();
  response.status(status);
  if (typeof reply === 'string') response.type('text/plain').send(reply);
  else response.json(reply);
};

/** Some clients name a content type that the body does not have, so it is read as text and each path knows what it gets. */
export const readText = express.text({ type: () => true, limit: '20mb' });

export const register = (app: Express, world: World, { open = {}, routes = {}, mount }: Feature) => {
  mount?.(app, world);
  const add = (route: string, handle: (call: OpenCall) => Promise<void>) => {
    const [method, path] = route.split(' ') as ['GET' | 'POST', string];
    app[method === 'GET' ? 'get' : 'post'](path, readText, (request, response) => {
      const body = typeof request.body === 'string' ? request.body : '';
      const fields = new URLSearchParams(method === 'GET' ? request.originalUrl.split('?')[1] : body);
      return handle({ world, fields, body, request, response });
    });
  };
  for (const [route, handler] of Object.entries(open)) add(route, (call) => answer(call.response, () => handler(call)));
  for (const [route, handler] of Object.entries(routes))
    add(route, async (call) => {
      const session = sessionOf(world, call.request);
      if (!session) askForLogIn(call.response);
      else await answer(call.response, () => handler({ ...call, session, user: session.user }));
    });
};
