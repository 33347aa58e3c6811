import { Task } from '../../core/task';
import { wait } from '../../core/utils';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, get, withQuery } from '../../net/request';
import { buildEndpoint } from '../../net/servers';

const POLL_INTERVAL = 5000;

export type TaskStatusReply = { success: boolean; status: string; result?: any };

export const fetchTask = async (id: string | number) =>
  (await fetchWrapper<TaskStatusReply>(withQuery(buildEndpoint(ApiEndpoints.TASK_STATUS), { task_id: id }), get())).body;

/** Waits for a long operation of the server; fails with the server's last answer when it did not succeed. */
export class PollTask<T = any> extends Task<T> {
  constructor(private readonly remoteId: string | number) {
    super();
  }

  protected async run(): Promise<T> {
    let reply = await fetchTask(this.remoteId);
    while (reply.success && reply.status === 'pending') {
      await wait(POLL_INTERVAL);
      reply = await fetchTask(this.remoteId);
    }
    if (reply.status !== 'success') throw reply;
    return reply.result;
  }
}
