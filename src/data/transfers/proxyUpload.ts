import type { HttpRequest } from 'tus-js-client';
import { RunnableTask } from '../../core/task';
import { RequestError } from '../../net/request';
import { ServiceRegistry } from '../services';
import { fetchUploadStates } from './requests';
import { ResumableUpload } from './resumableUpload';
import type { UploadReport } from './uploadTask';

/** Sends the file to a proxy, which hands it on to the server. Only the server's own word tells that it has arrived. */
export class ProxyUpload extends ResumableUpload {
  /** The server could not take over the file: sending it again would not help. */
  private isLost = false;

  override onResume() {
    if (!this.isLost) super.onResume();
  }

  override async onSync() {
    const id = this.getId();
    const task = new RunnableTask(() => fetchUploadStates([id], this.api));
    ServiceRegistry.MainSerial.execute(task);
    const report = (await task.completion())[id];
    if (report) this.onRemoteUpdate(report);
  }

  override onRemoteUpdate({ uri, state, error }: UploadReport) {
    if (this.isOver || this.isFinishing) return;
    if (error) {
      this.isLost = !!this.publish;
      this.fail(new RequestError(error, { reason: error }));
    } else if (uri && (this.publish || state === 'finished')) void this.finish(() => uri);
  }

  protected override identify(request: HttpRequest) {
    request.setHeader('Authorization', `Bearer ${this.api.getAuthToken()}`);
    request.setHeader('Ticket-Id', this.getId());
  }

  protected override complete() {}
}
