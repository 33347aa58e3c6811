import { defaultOptions, Upload, type DetailedError, type FileReader, type HttpRequest } from 'tus-js-client';
import { RequestError } from '../../net/request';
import { CHUNK_SIZE } from '../../net/queue';
import { CrashReporter } from '../../platform/crash';
import { Files } from '../../platform/files';
import { dispatch } from '../../store/access';
import { getFileTempUrl } from './requests';
import { State } from './uploadBundle';
import { markMessage } from './uploadEndings';
import { sentName } from './uploadFile';
import { UploadActions } from './uploads';
import { fileUploads, isOutOfOrder, UploadTask, type UploadReport } from './uploadTask';

/** Reads one piece at a time, however large the file is. */
const pieceReader: FileReader = {
  openFile: async ({ uri }) => {
    const { size, read } = await Files.toPieces(uri);
    return { size, slice: async (start, end) => ({ value: await read(start, end), done: start >= size }), close: () => {} };
  },
};

const readReason = (body?: string) => {
  try {
    return JSON.parse(body ?? '').reason;
  } catch {
    return undefined;
  }
};

/** The client wraps what has happened in a description for programmers. */
const causeOf = (error: Error | DetailedError) => {
  if (!('originalRequest' in error)) return error;
  const reply = error.originalResponse;
  if (!reply) return error.causingError instanceof Error ? error.causingError : new RequestError(error.message);
  return new RequestError(error.message, { status: reply.getStatus(), reason: readReason(reply.getBody()) });
};

/** Sends the file in pieces, and goes on from the last one that the server has. */
export class ResumableUpload extends UploadTask {
  protected override resumedState = State.IN_PROGRESS;
  private upload?: Upload;
  private isSending = false;

  override onPause() {
    if (this.isOver || this.isFinishing) return;
    this.isPaused = true;
    this.halt(true);
    dispatch(UploadActions.updateState(this.bundle.id, State.PAUSED));
  }

  override onRemoteUpdate({ uri, state }: UploadReport) {
    // What is to be published goes its own way to the address of the file.
    if (!this.publish && uri && state === 'finished') void this.finish(() => uri);
  }

  /** Lets the server know whose upload this is. */
  protected identify(request: HttpRequest) {
    request.getUnderlyingObject().withCredentials = true;
  }

  /** The server has every piece. */
  protected complete(url: string) {
    if (this.publish) void this.finish(() => getFileTempUrl(url));
  }

  protected transfer() {
    this.halt(true);
    const { id, file } = this.bundle;
    const endpoint = this.api.getResumableEndPoint();
    let shown = -1;
    const whileCurrent =
      <A extends unknown[]>(handle: (...given: A) => void) =>
      (...given: A) => {
        if (this.upload === upload && this.isSending) handle(...given);
      };
    // Always a new one: an aborted upload that is started again may send the same piece twice at once.
    const upload: Upload = new Upload(file as unknown as File, {
      endpoint,
      // The service may have moved since, and nobody answers at its old address.
      uploadUrl: this.bundle.endpoint === endpoint ? this.bundle.url : undefined,
      uploadSize: file.size,
      chunkSize: CHUNK_SIZE,
      retryDelays: [0, 1000],
      onShouldRetry: (error, ...given) =>
        !isOutOfOrder(error.originalResponse?.getStatus()) && defaultOptions.onShouldRetry!(error, ...given),
      uploadDataDuringCreation: true,
      storeFingerprintForResuming: false,
      metadata: { filename: sentName(file), filetype: file.type },
      fileReader: pieceReader,
      onBeforeRequest: (request) => this.identify(request),
      onUploadUrlAvailable: whileCurrent(() => {
        if (!upload.url || upload.url === this.bundle.url) return;
        Object.assign(this.bundle, { url: upload.url, endpoint });
        fileUploads().set(id, this.bundle).catch(CrashReporter.report);
      }),
      onProgress: whileCurrent((sent, total) => {
        const percent = total ? Math.floor((sent / total) * 100) : 100;
        if (percent <= shown) return;
        shown = percent;
        dispatch(UploadActions.updateProgress(id, percent, State.IN_PROGRESS));
      }),
      onChunkComplete: whileCurrent(() => void (this.tries = 0)),
      onError: whileCurrent((error) => this.fail(causeOf(error))),
      onSuccess: whileCurrent(() => this.complete(upload.url!)),
    });
    this.upload = upload;
    this.isSending = true;
    upload.start();
  }

  protected halt(isWanted: boolean) {
    this.isSending = false;
    this.upload?.abort(!isWanted).catch(() => undefined);
  }

  protected override fail(error: unknown) {
    super.fail(error);
    if (!this.isOver) markMessage(this.bundle).catch(CrashReporter.report);
  }
}
