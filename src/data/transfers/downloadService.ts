import { dispatch } from '../../store/access';
import { State } from './uploadBundle';

/** The same as those of uploads: one list shows both. */
export const DownloadState = State;

export type Download = { id: string; name: string; state: number; progress: number };
/** A running transfer: settles when it has ended, and can be cut off. */
export type DownloadHandle = Promise<unknown> & { abort: () => Promise<unknown> };

export const DownloadActions = {
  add: (id: string, download: Download) => ({ type: 'DOWNLOAD/ADD' as const, payload: { id, download } }),
  delete: (id: string) => ({ type: 'DOWNLOAD/DELETE' as const, payload: { id } }),
  update: (id: string, download: Partial<Download>) => ({ type: 'DOWNLOAD/UPDATE' as const, payload: { id, download } }),
};

const abort = (handle: DownloadHandle) => void handle.abort().catch(() => {});

export class DownloadService {
  private readonly downloads = new Map<string, DownloadHandle>();

  // `add` and `terminate` are arrow functions, because the transfer list passes them on without their object.
  add = (id: string, handle: DownloadHandle) => void this.downloads.set(id, handle);

  remove(id: string) {
    this.downloads.delete(id);
  }

  /** Cuts one transfer off and forgets it, or, without an id, all of them. */
  terminate = (id?: string) => {
    if (id === undefined) {
      this.downloads.forEach(abort);
      this.downloads.clear();
      return;
    }
    const handle = this.downloads.get(id);
    if (handle) abort(handle);
    this.downloads.delete(id);
    dispatch(DownloadActions.delete(id));
  };
}
