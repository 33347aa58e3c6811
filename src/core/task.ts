export class TaskError extends Error {
  name = 'TaskError';
}

/** One asynchronous result. Only the first outcome counts. A failure that nobody waits for is not reported as unhandled. */
export const createCompletion = <T>() => {
  let complete!: (value: T) => void;
  let fail!: (error: unknown) => void;
  const promise = new Promise<T>((resolve, reject) => {
    complete = resolve;
    fail = reject;
  });
  promise.catch(() => undefined);
  return { promise, complete, fail };
};

let nextId = 0;

/** Work that is started once and then completes or fails. */
export abstract class Task<T = any> {
  private readonly _id = nextId++;
  private _started = false;
  private readonly result = createCompletion<T>();

  protected abstract run(): Promise<T>;
  protected onComplete() {}
  protected onCompleteOrFail() {}

  getId() {
    return this._id;
  }

  /** Completes when the work has ended, also when it has failed: `completion` tells which. */
  async start() {
    if (this._started) throw new TaskError('Tasks can only be started once');
    this._started = true;
    try {
      this.complete(await this.run());
    } catch (error) {
      this.fail(error);
    }
  }

  completion() {
    return this.result.promise;
  }

  complete(value: T) {
    this.result.complete(value);
    this.onComplete();
    this.onCompleteOrFail();
  }

  fail(error: unknown) {
    this.result.fail(error);
    this.onCompleteOrFail();
  }
}

export class RunnableTask<T = any> extends Task<T> {
  constructor(private readonly runnable: () => Promise<T>) {
    super();
  }

  protected run() {
    return this.runnable();
  }
}
