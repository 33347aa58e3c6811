/*
 * Carries the app's requests to the phone's http and keeps each response as a small state machine.
 * NativeRequest.start asks, and the answer goes to NativeResponse.receive, which gathers the body
 * until the app streams it or takes it whole. The two classes meet in the response object, whose
 * state decides what each call may do.
 */
import type { App } from '../app';
import type { StandIn } from '../expoBridge';
import type { Answer } from '../http';

type State = 'initialized' | 'started' | 'received' | 'streaming' | 'canceled' | 'completed' | 'failed';

interface Wish {
  method: string;
  headers: [string, string][];
  credentials: 'include' | 'omit';
  redirect?: 'follow' | 'error' | 'manual';
}

/** Expo's own requests. They keep the states of NativeResponse.kt, since what goes wrong there goes wrong between them. */
export const fetching = ({ http, emitExpo }: App): Record<string, StandIn> => {
  class NativeResponse {
    private state: State = 'initialized';
    private waiting: (() => void)[] = [];
    private kept: Buffer[] = [];
    error?: Error;
    bodyUsed = false;
    _rawHeaders: [string, string][] = [];
    status = -1;
    statusText = '';
    url = '';
    redirected = false;

    enter(state: State) {
      this.state = state;
      for (const tell of this.waiting.splice(0)) tell();
    }
    /**
     * The state is checked again after each waking, because enter wakes everybody who waits,
     * whichever state they want.
     */
    async until(...states: State[]) {
      while (!states.includes(this.state)) await new Promise<void>((resolve) => this.waiting.push(resolve));
      return this.state;
    }
    /**
     * Empties the store, so bytes are handed out once. The copy into a new Uint8Array matters to
     * arrayBuffer: a Buffer may lie in Node's larger shared pool, and its buffer would then hold
     * foreign bytes too.
     */
    private take() {
      this.bodyUsed = true;
      return new Uint8Array(Buffer.concat(this.kept.splice(0)));
    }
    /**
     * A complete body is returned whole. After 'received', what has gathered goes out as one event
     * before receive sends later pieces, which keeps their order.
     */
    startStreaming() {
      if (this.state === 'completed') return this.take();
      if (this.state !== 'received') return null;
      this.state = 'streaming';
      emitExpo(this, 'didReceiveResponseData', this.take());
      return null;
    }
    cancelStreaming() {
      if (this.state === 'streaming') this.enter('canceled');
    }
    async arrayBuffer() {
      await this.until('completed');
      return this.take().buffer;
    }
    async text() {
      await this.until('completed');
      return Buffer.from(this.take()).toString();
    }
    /**
     * The old state must be looked at before enter replaces it: only a response that is being
     * streamed gets the event. If no answer had come yet, start throws the stored error.
     */
    fail(error: Error) {
      this.error = error;
      if (this.state === 'streaming') emitExpo(this, 'didFailWithError', error.message);
      this.enter('failed');
    }
    async receive({ status, statusText, url, headers, body }: Answer) {
      Object.assign(this, { status, statusText, url, _rawHeaders: headers });
      this.enter('received');
      try {
        for await (const piece of body) {
          // The state is read for each piece, since the app may begin to stream or cancel between
          // two of them.
          if (this.state === 'received') this.kept.push(piece);
          else if (this.state === 'streaming') emitExpo(this, 'didReceiveResponseData', new Uint8Array(piece));
          else break;
        }
      } catch (error) {
        this.fail(error as Error);
      }
      // As there: what has failed counts as complete a moment later.
      if (this.state === 'streaming') emitExpo(this, 'didComplete');
      this.enter('completed');
      emitExpo(this, 'readyForJSFinalization');
    }
  }

  class NativeRequest {
    private abort?: () => void;
    constructor(private readonly response: NativeResponse) {}
    async start(url: string, { method, headers, credentials, redirect }: Wish, body: Uint8Array | null) {
      const { response } = this;
      // Only 'follow' follows redirects; 'error', 'manual' and a missing value look the same to
      // http. Of several headers with the same name the last one stays.
      const question = {
        method,
        headers: Object.fromEntries(headers),
        body: body ? Buffer.from(body) : undefined,
        withCookies: credentials === 'include',
        followsRedirects: redirect === 'follow',
      };
      this.abort = http.ask(
        url,
        question,
        (answer) => void response.receive(answer),
        (error) => response.fail(error),
      );
      response.enter('started');
      // Settles once the answer has begun, not when its body is complete, so the app can stream
      // while pieces still arrive.
      if ((await response.until('received', 'failed')) === 'failed') throw response.error;
    }
    /**
     * Before start there is nothing to abort, but the response fails all the same. A start that
     * still waits for its answer throws this error.
     */
    cancel() {
      this.abort?.();
      this.response.fail(new Error('The request was canceled'));
    }
  }
  return { ExpoFetchModule: { NativeRequest, NativeResponse } };
};
