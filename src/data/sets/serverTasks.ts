import { i18n } from '../../i18n';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, fetchApi, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { CrashReporter } from '../../platform/crash';
import type { Dispatch } from '../../store/access';
import { ServiceRegistry } from '../services';
import { fetchTask, PollTask } from '../tasks/pollTask';
import { taskCompleted, taskErrored, updateTaskStatus } from '../tasks/slice';
import { notice } from '../view/notice';
import { GroupApi, type NewSetReply, type Reply, type TaskReply } from './requests';

const ask = async <T extends Reply>(path: string, fields: Record<string, string>) => {
  const reply = await fetchApi<T>(buildEndpoint(path), post(fields));
  if (reply?.success === true) return reply;
  const reason = reply ? reply.reason : 'No response';
  throw new RequestError(reason ?? '', { reason });
};

/** The caller shows nothing when there is no answer; the failure is known all the same. */
const logged = <T>(request: Promise<T>) =>
  request.catch((error) => {
    CrashReporter.report(error);
    return undefined;
  });

export const IncidentApi = {
  cloneGroup: (incident: string, group: string, isAsync = false) =>
    ask<TaskReply>(isAsync ? ApiEndpoints.INCIDENT_CLONE_GROUP_ASYNC : ApiEndpoints.INCIDENT_CLONE_GROUP, {
      incident_jid: incident,
      group_jid: group,
    }),

  /** Copies the groups of an incident, with their folders, into a new one. */
  cloneIncident: (incident: string) =>
    fetchAccepted<TaskReply>(buildEndpoint(ApiEndpoints.INCIDENT_CLONE), post({ incident_jid: incident })),

  convertGroup: (dept: string, jid: string, isAsync = false) =>
    ask<NewSetReply>(isAsync ? ApiEndpoints.INCIDENT_CONVERT_GROUP_ASYNC : ApiEndpoints.INCIDENT_CONVERT_GROUP, { dept, jid }).catch(
      () => undefined,
    ),

  createIncident: (dept: string, name: string) => logged(ask<NewSetReply>(ApiEndpoints.INCIDENT_CREATE, { dept, name })),

  createIncidentGroup: (dept: string, name: string, jid: string, isAsync = false) =>
    logged(ask<NewSetReply>(isAsync ? ApiEndpoints.INCIDENT_CREATE_GROUP_ASYNC : ApiEndpoints.INCIDENT_CREATE_GROUP, { dept, name, jid })),
};

export const waitForTask = <R>(id: string): Promise<R> => {
  const task = new PollTask<R>(id);
  ServiceRegistry.MainSerial.execute(task);
  return task.completion();
};

/** Gives the same result whether the server answers with it or, where this argument asks for that, with a task to wait for. */
const andWait =
  <A extends unknown[], R extends TaskReply | undefined>(request: (...args: A) => Promise<R>, asyncArgument: number) =>
  async (...args: A): Promise<R> => {
    const reply = await request(...args);
    if (!args[asyncArgument]) return reply;
    if (!reply) throw new RequestError('No response');
    // A refusal names no task.
    if (!reply.task_id) return reply;
    return waitForTask(reply.task_id);
  };

export const updateAffiliatesAndWait = andWait(GroupApi.updateAffiliates, 3);
export const convertGroupAndWait = andWait(IncidentApi.convertGroup, 2);
export const cloneGroupAndWait = andWait(IncidentApi.cloneGroup, 2);
export const createIncidentGroupAndWait = andWait(IncidentApi.createIncidentGroup, 3);

/** How far a job of the server is, in its entry in the store. */
export const ServerTask = { ERROR: 1, IN_PROGRESS: 2 } as const;

const PERIOD = 2000;

/** Follows jobs of the server while the user goes on working. */
const TaskSupervisor = {
  /** Task → what its end does. */
  tasks: new Map<string, (success: boolean) => void>(),
  timer: undefined as ReturnType<typeof setInterval> | undefined,

  add(id: string, onEnd: (success: boolean) => void) {
    this.tasks.set(id, onEnd);
    this.timer ??= setInterval(() => [...this.tasks.keys()].forEach((one) => void this.check(one)), PERIOD);
  },

  async check(id: string) {
    const { success = false, status } = (await fetchTask(id).catch(() => undefined)) ?? {};
    // A slow answer may come after the one that has ended the task.
    const onEnd = this.tasks.get(id);
    if (status === 'pending' || !onEnd) return;
    this.tasks.delete(id);
    if (this.tasks.size === 0) {
      clearInterval(this.timer);
      this.timer = undefined;
    }
    onEnd(success);
  },
};

/** Starts to copy the structure of an incident; the groups tab reads in the store how that goes. */
export const incidentClone = async (incident: string, dispatch: Dispatch) => {
  const entry = { targetId: incident, title: i18n.t('notification:taskTitle:incidentCloning'), timestamp: Date.now() };
  const record = (id: string, status: number) => dispatch(updateTaskStatus(id, { ...entry, id, status }));
  try {
    const { task_id: id, reason } = (await IncidentApi.cloneIncident(incident)).body;
    if (!id) throw new RequestError(reason ?? 'No response');
    TaskSupervisor.add(id, (success) => dispatch(success ? taskCompleted(id) : taskErrored(id)));
    // An earlier attempt may have left its failure under the incident's own JID.
    dispatch(taskErrored(incident));
    record(id, ServerTask.IN_PROGRESS);
  } catch {
    dispatch(notice(i18n.t('mobile:errorCloneIncident')));
    record(incident, ServerTask.ERROR);
  }
};
