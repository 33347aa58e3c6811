/** The browser's older way to send a request, as far as it tells more than `fetch`: how much has been sent. */
export const createXMLHttpRequest = (fetch: typeof globalThis.fetch) =>
  class XMLHttpRequest {
    status = 0;
    responseText = '';
    withCredentials = false;
    upload: { onprogress?: (event: { lengthComputable: boolean; loaded: number }) => void } = {};
    onload?: () => void;
    onerror?: (error: unknown) => void;
    onabort?: () => void;
    /**
     * Its signal goes with the request and later tells the error handler in `send` whether to call
     * `onabort` or `onerror`. A controller stays aborted, so an object that has once been aborted
     * cannot send again.
     */
    private readonly ending = new AbortController();
    private readonly headers = new Headers();
    private replied = new Headers();
    private target = { method: '', url: '' };

    open(method: string, url: string) {
      this.target = { method, url };
    }

    setRequestHeader(name: string, value: string) {
      this.headers.set(name, value);
    }

    getResponseHeader(name: string) {
      return this.replied.get(name);
    }

    send(body: BodyInit | null = null) {
      const { method, url } = this.target;
      const options = { method, body, headers: this.headers, credentials: 'include' as const, signal: this.ending.signal };
      fetch(url, options)
        .then(async (reply) => {
          // On a new object `status` stays 0 until the whole reply has been read, so a connection
          // that breaks off in the middle ends in `onerror` with status 0.
          this.responseText = await reply.text();
          this.replied = reply.headers;
          this.status = reply.status;
          // Progress comes once, when all is over: 500 bytes give `loaded: 500`, and a missing
          // body gives 0.
          this.upload.onprogress?.({ lengthComputable: true, loaded: (body as Uint8Array | null)?.length ?? 0 });
        })
        .then(
          () => this.onload?.(),
          (error) => (this.ending.signal.aborted ? this.onabort?.() : this.onerror?.(error)),
        );
    }

    abort() {
      this.ending.abort();
    }
  };
