import { createCompletion } from '../../core/task';
import { pauseAfter } from '../../core/utils';
import { LocalDatabase } from '../../net/database';
import { ofThisAccount, OfflineRequestType, queueRequest } from '../../net/queue';
import { RequestError } from '../../net/request';
import { Files } from '../../platform/files';
import { dispatch } from '../../store/access';
import { failureText, flashUploadFailure } from './failure';
import { pendingChatSubmits } from './pendingChatSubmits';
import type { UploadApi } from './uploadApi';
import { State, type UploadBundle } from './uploadBundle';
import { abandon, type Publish } from './uploadEndings';
import { UploadActions } from './uploads';

/** What the server says about an upload without being asked. */
export type UploadReport = { uri?: string; state?: string; error?: string };

/** The uploads that go on after a restart. */
export const fileUploads = () => LocalDatabase.getTable('fileUploads');

/** The server has had all that was sent, and can do nothing with it. Each new try costs the phone as much again. */
export const isOutOfOrder = (status = 0) => status >= 500;
const LONGEST_PAUSE = 600;

/** Brings one file to the server, and sees to what follows. Once it is over, or somebody has signed out, it changes nothing any more. */
export abstract class UploadTask {
  /** By the user, and so not ended by a new connection. */
  isPaused = false;
  protected isOver = false;
  /** The server has the file, and what follows from that is being written down. */
  protected isFinishing = false;
  protected resumedState: number = State.PROCESSING;
  private readonly end = createCompletion<void>();
  /** Since anything has arrived. */
  protected tries = 0;
  private nextTry?: ReturnType<typeof setTimeout>;

  constructor(
    protected readonly bundle: UploadBundle,
    protected readonly api: UploadApi,
    protected readonly publish?: Publish,
  ) {}

  /** Sends the file, or what is missing of it. Whatever is still being sent is given up. */
  protected abstract transfer(): void;
  /** Stops sending. What the server has of a file that nobody wants any more is deleted there. */
  protected abstract halt(isWanted: boolean): void;

  getId = () => this.bundle.id;

  /** Ends with the task; a failure is no end. */
  run() {
    this.begin(State.PROCESSING);
    return this.end.promise;
  }

  onResume() {
    if (this.isOver || this.isFinishing) return;
    this.isPaused = false;
    this.begin(this.resumedState);
  }

  /** Only what goes in pieces can pause. */
  onPause() {}

  /** Asks the server about this upload. */
  async onSync() {}

  onRemoteUpdate(report: UploadReport) {}

  async onCancel() {
    if (this.isOver) return;
    this.halt(false);
    await this.drop();
  }

  /** At the log-out: what can go on at the next log-in stays as it is, and shows again then. */
  terminate() {
    this.isOver = true;
    clearTimeout(this.nextTry);
    this.halt(true);
    dispatch(UploadActions.delete(this.bundle.id));
  }

  private begin(state: number) {
    clearTimeout(this.nextTry);
    const { id, file } = this.bundle;
    dispatch(UploadActions.update(id, file.name, file.uri, file.type, state));
    this.transfer();
  }

  /** The server has stored the file. */
  protected async finish(findUri: () => string | Promise<string>) {
    if (this.isOver || this.isFinishing) return;
    this.isFinishing = true;
    try {
      const uri = await findUri();
      if (this.isOver) return;
      const publication = await this.publish?.(this.bundle, uri);
      if (this.isOver) return;
      const isOurs = ofThisAccount();
      if (publication) await queueRequest({ type: OfflineRequestType.PUBLISH, ...publication });
      // Even after a log-out: what lies in the queue must not be uploaded and published again.
      if (isOurs()) await this.forget();
      if (this.isOver) return;
      this.isOver = true;
      this.clear();
    } catch (error) {
      this.isFinishing = false;
      this.fail(error);
    }
  }

  /** The card says why, and offers another try. Where nobody has answered, that comes by itself too. */
  protected fail(error: unknown) {
    if (this.isOver) return;
    dispatch(UploadActions.updateState(this.bundle.id, State.ERROR, failureText(error)));
    if (!(error instanceof RequestError) || error.outcome === 'refused') return;
    clearTimeout(this.nextTry);
    const pause = pauseAfter(++this.tries, isOutOfOrder(error.status) ? LONGEST_PAUSE : undefined);
    // A gap in the connection may be so short that the socket survives it: then no new connection begins the upload again.
    this.nextTry = setTimeout(() => this.isPaused || this.onResume(), pause);
  }

  /** Another try would end in the same way. */
  protected async refuse(error: unknown) {
    flashUploadFailure(this.bundle.file.name, failureText(error));
    await this.drop();
  }

  private async drop() {
    this.isOver = true;
    clearTimeout(this.nextTry);
    await abandon(this.bundle);
    await this.forget();
    this.clear();
  }

  private async forget() {
    await Promise.all([fileUploads().delete(this.bundle.id), pendingChatSubmits.cancel(this.bundle.id)]);
  }

  private clear() {
    dispatch(UploadActions.delete(this.bundle.id));
    void Promise.allSettled(this.bundle.copies.map(Files.delete));
    this.end.complete();
  }
}
