type Reply = {
  ok: boolean;
  status: number;
  headers: Headers;
  body: ReadableStream<Uint8Array<ArrayBuffer>> | null;
  text: () => Promise<string>;
};
type Fetch = (url: string, options: { credentials: 'include'; headers: Record<string, string>; signal: AbortSignal }) => Promise<Reply>;

/** Takes the pieces in their order. Until `finish` nobody finds the file. */
export type Sink = { write: (piece: Uint8Array<ArrayBuffer>) => void; finish: () => Promise<void>; discard: () => void };

export type DownloadOptions = {
  signal: AbortSignal;
  /** Gets what has come and how much it will be, where the server says so. */
  onProgress?: (received: number, total: number) => void;
};

/** A link that brings nothing for so long is dead. */
const PATIENCE = 60_000;
const REPORT_INTERVAL = 250;
const MOST_REPORTS = 20;

const reportTo = (onProgress: DownloadOptions['onProgress'], total: number) => {
  let last = { at: Date.now(), received: 0 };
  return (received: number) => {
    const isDue = Date.now() - last.at >= REPORT_INTERVAL && received - last.received >= total / MOST_REPORTS;
    if (!total || !isDue) return;
    last = { at: Date.now(), received };
    onProgress?.(received, total);
  };
};

/**
 * Fetches an address into a file, with the cookies of the session. Completes with the status, and with what the server says when that
 * is none from 200 to 299: then there is no file.
 */
export const createDownload =
  (fetch: Fetch, open: (address: string, size: number) => Sink) =>
  async (url: string, address: string, { signal, onProgress }: DownloadOptions): Promise<{ status: number; refusal?: string }> => {
    const request = new AbortController();
    const end = () => request.abort();
    signal.addEventListener('abort', end);
    if (signal.aborted) end();
    let timer = setTimeout(end, PATIENCE);
    try {
      const reply = await fetch(url, { credentials: 'include', headers: { 'Content-Type': 'octet-stream' }, signal: request.signal });
      if (!reply.ok) return { status: reply.status, refusal: await reply.text() };
      // 0 where nobody says it.
      const size = Number(reply.headers.get('content-length')) || 0;
      const report = reportTo(onProgress, size);
      const sink = open(address, size);
      try {
        const reader = reply.body?.getReader();
        let received = 0;
        for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
          clearTimeout(timer);
          timer = setTimeout(end, PATIENCE);
          sink.write(piece.value);
          received += piece.value.length;
          report(received);
        }
        if (request.signal.aborted) throw new Error('The transfer was ended');
        await sink.finish();
      } catch (error) {
        sink.discard();
        throw error;
      }
      return { status: reply.status };
    } finally {
      clearTimeout(timer);
      signal.removeEventListener('abort', end);
    }
  };
