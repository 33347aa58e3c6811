import { isRefusal, RequestError } from '../../net/request';
import { CrashReporter } from '../../platform/crash';
import { uploadFile, type PendingUpload } from './uploadFile';
import { UploadTask } from './uploadTask';

/** Sends the whole file in one request, and again from its beginning when that fails. */
export class LegacyUpload extends UploadTask {
  private request?: PendingUpload;

  override onResume() {
    if (!this.request) super.onResume();
  }

  protected transfer() {
    const request = (this.request = uploadFile(this.bundle.file));
    const end = async () => {
      try {
        const { status, data, reason, cancelled } = await request;
        if (cancelled || this.isOver) return;
        if (data?.url) return await this.finish(() => data.url!);
        const error = new RequestError('', { status, reason });
        // The next session, or a server with more time, may take the file.
        if (isRefusal(error)) await this.refuse(error);
        else this.fail(error);
      } catch (error) {
        this.fail(error);
      }
    };
    end()
      .catch(CrashReporter.report)
      .finally(() => (this.request = undefined));
  }

  protected halt() {
    void this.request?.abort();
  }
}
