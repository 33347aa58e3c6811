type Reply = {
  ok: boolean;
  status: number;
  headers: Headers;
  body: ReadableStream<Uint8Array<ArrayBuffer>> | null;
  text: () => Promise<string>;
};
type Fetch = (url: string, options: { credentials: 'include'; headers: Record<string, string>; signal: AbortSignal }) => Promise<Reply>;

/** Takes the pieces in their order. Until `finish` nobody finds the file. */
export type Sink = {
  write: (piece: Uint8Array<ArrayBuffer>) => void | Promise<void>;
  finish: () => Promise<void>;
  discard: () => void | Promise<void>;
};

/** The answer has not come, or not whole. Every other failure is this device's own. */
export class LostAnswer extends Error {}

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
  (fetch: Fetch, open: (address: string, size: number) => Sink | Promise<Sink>) =>
  async (url: string, address: string, { signal, onProgress }: DownloadOptions): Promise<{ status: number; refusal?: string }> => {
    const request = new AbortController();
    const end = () => request.abort();
    signal.addEventListener('abort', end);
    if (signal.aborted) end();
    const coming = async <T>(answer: Promise<T>) => {
      const timer = setTimeout(end, PATIENCE);
      try {
        return await answer;
      } catch (cause) {
        throw new LostAnswer(undefined, { cause });
      } finally {
        clearTimeout(timer);
      }
    };
    try {
      const options = { credentials: 'include', headers: { 'Content-Type': 'octet-stream' }, signal: request.signal } as const;
      const reply = await coming(fetch(url, options));
      if (!reply.ok) return { status: reply.status, refusal: await coming(reply.text()) };
      // 0 where nobody says it.
      const size = Number(reply.headers.get('content-length')) || 0;
      const report = reportTo(onProgress, size);
      const sink = await open(address, size);
      try {
        const reader = reply.body?.getReader();
        let received = 0;
        for (;;) {
          const piece = reader && (await coming(reader.read()));
          if (!piece || piece.done) break;
          await sink.write(piece.value);
          received += piece.value.length;
          report(received);
        }
        if (request.signal.aborted) throw new LostAnswer();
        await sink.finish();
      } catch (error) {
        await sink.discard();
        throw error;
      }
      return { status: reply.status };
    } finally {
      signal.removeEventListener('abort', end);
      // What is still on its way when the device has failed is of no use.
      end();
    }
  };
