import { sameLogin } from '../../core/loginNumber';
import { Task } from '../../core/task';
import { wait } from '../../core/utils';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, get, isRefusal, RequestError, withQuery } from '../../net/request';
import { buildEndpoint } from '../../net/servers';

const POLL_INTERVAL = 5000;

type TaskStatusReply = { success: boolean; status: string; reason?: string; result?: any };

/** How a long operation of the server stands: nothing while it goes on, or while nobody has answered. Fails as the operation has. */
export const askForEnd = async <T>(id: string | number): Promise<{ result: T } | undefined> => {
  let reply: TaskStatusReply;
  try {
    reply = (await fetchWrapper<TaskStatusReply>(withQuery(buildEndpoint(ApiEndpoints.TASK_STATUS), { task_id: id }), get())).body;
  } catch (error) {
    // One lost question says nothing about the work: whoever believes that it has failed has it done twice.
    if (isRefusal(error)) throw error;
    return undefined;
  }
  const { success, status, result, reason = result?.reason } = reply;
  if (success && status === 'pending') return undefined;
  if (status === 'success') return { result };
  throw new RequestError('The server could not do it', { status: 200, reason, body: result });
};

/** Waits for a long operation of the server, as long as the log-in lasts: others wait for their turn behind it. */
export class PollTask<T = any> extends Task<T> {
  constructor(private readonly remoteId: string | number) {
    super();
  }

  protected async run(): Promise<T> {
    const isWanted = sameLogin();
    for (;;) {
      const end = await askForEnd<T>(this.remoteId);
      if (end) return end.result;
      await wait(POLL_INTERVAL);
      if (!isWanted()) throw new RequestError('The log-in is over');
    }
  }
}
