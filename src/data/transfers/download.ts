/*
 * Brings a file of the server onto the device and returns a promise that can also be aborted. A
 * file already at the path is not fetched again, but goes through the same completion.
 */
import { noop } from '../../core/utils';
import { NO_ANSWER, RequestError } from '../../net/request';
import { download as fetchFile, LostAnswer } from '../../platform/download';
import { Files } from '../../platform/files';
import { documents } from '../files/folders';
import { noteOpened } from '../files/openedFiles';
import type { DownloadHandle } from './downloadService';

/** Somebody has ended the transfer: nobody needs to be told. */
export class AbortableError extends Error {
  name = 'AbortableError';
}

type Options<R> = {
  /** Where the file goes. */
  path: string;
  onProgress?: (received: number, total: number) => void;
  onComplete: (path: string) => R | Promise<R>;
};

/**
 * A refusal need not be JSON; without a readable reason the error carries just the status.
 */
const refusalOf = (text = '') => {
  try {
    return JSON.parse(text).reason as string | undefined;
  } catch {
    return undefined;
  }
};

/** Fetches a file, unless it is there already. Until it is whole it does not exist. */
export const download = <R>(url: string, { path, onProgress, onComplete }: Options<R>): Promise<R> & DownloadHandle => {
  const ending = new AbortController();
  const { signal } = ending;
  const transfer = async () => {
    if (await Files.exists(path)) return;
    // The abort may have come while the look at the file system was still pending.
    if (signal.aborted) throw new AbortableError();
    const { status, refusal } = await fetchFile(url, path, { signal, onProgress }).catch((error) => {
      throw error instanceof LostAnswer ? new RequestError(NO_ANSWER) : error;
    });
    if (refusal !== undefined) throw new RequestError(url, { status, reason: refusalOf(refusal) });
  };
  const result = transfer()
    .catch((error) => {
      // Whatever error the cut causes, callers see one kind. Errors of onComplete arise after this
      // step and pass unchanged.
      throw signal.aborted ? new AbortableError() : error;
    })
    .then(() => {
      // Not awaited, so the note does not hold up completion.
      if (path.startsWith(documents())) void noteOpened(path);
      return onComplete(path);
    });
  return Object.assign(result, {
    abort: () => {
      ending.abort();
      // Resolves once the transfer has ended, whether well or badly.
      return result.then(noop, noop);
    },
  });
};
