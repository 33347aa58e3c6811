/** What runs the uploads; the file services bring it. */
export type UploadManager = {
  setApi: (api: unknown) => void;
  start: () => void;
  stop: () => void;
  terminate: () => Promise<void>;
  sync: (ids: string[]) => void;
  schedule: (task: unknown) => void;
  remoteUpdate: (id: string, update: { uri?: string; error?: string; state: string }) => void;
  cancel: (id: string) => Promise<void>;
  pause: (id: string) => Promise<void>;
  resume: (id: string) => Promise<void>;
};

let createManager: ((api: unknown) => UploadManager) | undefined;

export const registerUploadManager = (create: typeof createManager) => {
  createManager = create;
};

/** Passes everything on to the manager; without one there is nothing to upload. */
export class UploadService {
  private manager?: UploadManager;

  setApi(api: unknown) {
    if (this.manager) this.manager.setApi(api);
    else this.manager = createManager?.(api);
  }

  start = () => this.manager?.start();
  stop = () => this.manager?.stop();
  terminate = async () => this.manager?.terminate();
  sync = (ids: string[]) => this.manager?.sync(ids);
  schedule = (task: unknown) => this.manager?.schedule(task);
  remoteUpdate: UploadManager['remoteUpdate'] = (id, update) => this.manager?.remoteUpdate(id, update);
  cancel = async (id: string) => this.manager?.cancel(id);
  pause = async (id: string) => this.manager?.pause(id);
  resume = async (id: string) => this.manager?.resume(id);
}
