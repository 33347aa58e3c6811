import type { HttpRequest } from 'tus-js-client';
import { untilAnswered } from '../../net/question';
import { RequestError } from '../../net/request';
import { CrashReporter } from '../../platform/crash';
import { fetchUploadStates } from './requests';
import { ResumableUpload } from './resumableUpload';
import type { UploadReport } from './uploadTask';

/** The server's word mostly comes at once. */
const PATIENCE = 5000;

/** Sends the file to a proxy, which hands it on to the server. Only the server's own word tells that it has arrived. */
export class ProxyUpload extends ResumableUpload {
  /** The server could not take over the file: sending it again would not help. */
  private isLost = false;
  private questions = 0;

  override onResume() {
    if (!this.isLost) super.onResume();
  }

  override async onSync() {
    const id = this.getId();
    const mine = ++this.questions;
    const isWanted = () => !this.isOver && mine === this.questions;
    const report = (await untilAnswered(() => fetchUploadStates([id], this.api), isWanted))[id];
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

  /** The server may have said it while nobody was there to hear it. */
  protected override complete() {
    const ask = () => this.isOver || this.onSync().catch(CrashReporter.report);
    setTimeout(ask, PATIENCE);
  }
}
