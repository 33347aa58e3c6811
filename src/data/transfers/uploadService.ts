import type { UploadApi } from './uploadApi';
import type { UploadBundle } from './uploadBundle';
import type { UploadReport } from './uploadTask';

/** What runs the uploads. */
export type UploadManager = {
  /** For the uploads that begin from now on. */
  setApi: (api: UploadApi) => void;
  /** Begins an upload, or goes on with it. */
  schedule: (bundle: UploadBundle) => void;
  /** At every connect. The first one that gets so far after a log-in also takes up what an earlier run of the app has left. */
  start: () => void;
  terminate: () => void;
  remoteUpdate: (id: string, report: UploadReport) => void;
  cancel: (id: string) => Promise<void>;
  pause: (id: string) => void;
  resume: (id: string) => void;
};

let createManager: ((api: UploadApi) => UploadManager) | undefined;

/** The uploads use other services, so they are handed in. */
export const registerUploadManager = (create: typeof createManager) => {
  createManager = create;
};

/** Passes everything on to the manager, which lives from the first log-in on. */
export class UploadService {
  private manager?: UploadManager;

  setApi(api: UploadApi) {
    if (this.manager) this.manager.setApi(api);
    else this.manager = createManager?.(api);
  }

  schedule: UploadManager['schedule'] = (bundle) => this.manager?.schedule(bundle);
  start = () => this.manager?.start();
  terminate = () => this.manager?.terminate();
  remoteUpdate: UploadManager['remoteUpdate'] = (id, report) => this.manager?.remoteUpdate(id, report);
  cancel = async (id: string) => this.manager?.cancel(id);
  pause = (id: string) => this.manager?.pause(id);
  resume = (id: string) => this.manager?.resume(id);
}
