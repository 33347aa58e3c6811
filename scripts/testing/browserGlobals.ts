// What the app's browser half expects of a browser and Node 20 lacks.
import { WebSocket } from 'ws';
import './browserStorage';
import { withCookies } from './cookies';
import { createXMLHttpRequest } from './xmlHttpRequest';

const XMLHttpRequest = createXMLHttpRequest((...given) => globalThis.fetch(...given));
Object.assign(globalThis, { WebSocket, XMLHttpRequest, fetch: withCookies(globalThis.fetch, new Map()) });
