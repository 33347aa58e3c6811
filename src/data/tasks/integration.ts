import { createCompletion } from '../../core/task';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';

const ANSWER_TIMEOUT = 60_000;

type Id = string | number;
export type IntegrationData = { integrationId?: Id; event?: string; timeout?: number; [field: string]: any };

export class TaskTimedout extends Error {
  name = 'TaskTimedout';

  constructor(message = 'TaskTimedout') {
    super(message);
  }
}

/** Asks an outside service of the server to act; its answer comes later, with the same number. */
export const createIntegrationTask = async (seq: number, integrationId: Id | undefined, type: string | undefined, data: object) => {
  const fields = { seq, integration_id: integrationId, type, data: JSON.stringify(data) };
  return (await fetchWrapper(buildEndpoint(ApiEndpoints.TASK_CREATE), post(fields))).body;
};

/** What each kind of task does once it is started. */
const kinds = {
  async Integration(task: IntegrationTask, { integrationId, event, timeout = ANSWER_TIMEOUT, ...data }: IntegrationData) {
    await createIntegrationTask(task.getId(), integrationId, event, data);
    task.after(timeout, () => task.fail(new TaskTimedout()));
  },
  async SyncIntegration(task: IntegrationTask, { integrationId, event, ...data }: IntegrationData) {
    task.complete(await createIntegrationTask(task.getId(), integrationId, event, data));
  },
  async Test() {},
  async Timeout(task: IntegrationTask, data: IntegrationData) {
    task.after(data.timeout ?? 0, () => task.complete(data));
  },
};

export type TaskKind = keyof typeof kinds;

/** A request to an outside service that waits for the answer with its number; the first outcome decides. */
export class IntegrationTask {
  private readonly result = createCompletion<any>();
  private timer?: ReturnType<typeof setTimeout>;
  private _completed = false;

  constructor(
    private readonly kind: TaskKind,
    private readonly _id: number,
    private readonly _complete: () => void,
    private readonly data: IntegrationData,
  ) {
    if (!(kind in kinds)) throw new Error('unhandled task');
  }

  getId() {
    return this._id;
  }

  get completed() {
    return this._completed;
  }

  start() {
    kinds[this.kind](this, this.data).catch((error) => this.fail(error));
  }

  completion(): Promise<any> {
    return this.result.promise;
  }

  complete(value: unknown) {
    this.result.complete(value);
    this.settled();
  }

  fail(error: unknown) {
    this.result.fail(error);
    this.settled();
  }

  /** Has no effect once the task has settled. */
  after(ms: number, then: () => void) {
    if (!this._completed) this.timer = setTimeout(then, ms);
  }

  private settled() {
    this._completed = true;
    clearTimeout(this.timer);
    this._complete();
  }
}
