import { sameLogin } from '../../core/loginNumber';
import { i18n } from '../../i18n';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, orRefusal, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import type { Dispatch } from '../../store/access';
import { ServiceRegistry } from '../services';
import { askForEnd, PollTask } from '../tasks/pollTask';
import { taskCompleted, taskErrored, updateTaskStatus } from '../tasks/slice';
import { notice } from '../view/notice';
import { GroupApi, type NewSetReply, type Reply, type TaskReply } from './requests';

const ask = <T extends Reply>(path: string, fields: Record<string, string>) => fetchAccepted<T>(buildEndpoint(path), post(fields));

export const IncidentApi = {
  cloneGroup: (incident: string, group: string, isAsync = false) =>
    ask<TaskReply>(isAsync ? ApiEndpoints.INCIDENT_CLONE_GROUP_ASYNC : ApiEndpoints.INCIDENT_CLONE_GROUP, {
      incident_jid: incident,
      group_jid: group,
    }),

  /** Copies the groups of an incident, with their folders, into a new one. */
  cloneIncident: (incident: string) => ask<TaskReply>(ApiEndpoints.INCIDENT_CLONE, { incident_jid: incident }),

  convertGroup: (dept: string, jid: string, isAsync = false) =>
    ask<NewSetReply>(isAsync ? ApiEndpoints.INCIDENT_CONVERT_GROUP_ASYNC : ApiEndpoints.INCIDENT_CONVERT_GROUP, { dept, jid }),

  createIncident: (dept: string, name: string) => ask<NewSetReply>(ApiEndpoints.INCIDENT_CREATE, { dept, name }),

  createIncidentGroup: (dept: string, name: string, jid: string, isAsync = false) =>
    ask<NewSetReply>(isAsync ? ApiEndpoints.INCIDENT_CREATE_GROUP_ASYNC : ApiEndpoints.INCIDENT_CREATE_GROUP, { dept, name, jid }),
};

export const waitForTask = <R>(id: string): Promise<R> => {
  const task = new PollTask<R>(id);
  ServiceRegistry.MainSerial.execute(task);
  return task.completion();
};

/** Gives the same result whether the server answers with it or, where this argument asks for that, with a task to wait for. */
const andWait =
  <A extends unknown[], R extends TaskReply>(request: (...args: A) => Promise<R>, asyncArgument: number) =>
  async (...args: A): Promise<R> => {
    const reply = await request(...args);
    return args[asyncArgument] && reply.task_id ? waitForTask(reply.task_id) : reply;
  };

const updateAffiliates = andWait(GroupApi.updateAffiliates, 3);
/** A refusal names those whom the server does not let in. */
export const updateAffiliatesAndWait = (...args: Parameters<typeof updateAffiliates>) => orRefusal(updateAffiliates(...args));
export const convertGroupAndWait = andWait(IncidentApi.convertGroup, 2);
export const cloneGroupAndWait = andWait(IncidentApi.cloneGroup, 2);
export const createIncidentGroupAndWait = andWait(IncidentApi.createIncidentGroup, 3);

/** How far a job of the server is, in its entry in the store. */
export const ServerTask = { ERROR: 1, IN_PROGRESS: 2 } as const;

const PERIOD = 2000;

type Job = { isWanted: () => boolean; onEnd: (success: boolean) => void };

/** Follows jobs of the server while the user goes on working. */
const TaskSupervisor = {
  jobs: new Map<string, Job>(),
  timer: undefined as ReturnType<typeof setInterval> | undefined,

  add(id: string, onEnd: Job['onEnd']) {
    this.jobs.set(id, { isWanted: sameLogin(), onEnd });
    this.timer ??= setInterval(() => [...this.jobs.keys()].forEach((one) => void this.check(one)), PERIOD);
  },

  async check(id: string) {
    const isOver = !this.jobs.get(id)?.isWanted();
    const success = isOver
      ? false
      : await askForEnd(id).then(
          (end) => end && true,
          () => false,
        );
    // A slow answer may come after the one that has ended the job.
    const job = this.jobs.get(id);
    if (success === undefined || !job) return;
    this.jobs.delete(id);
    if (this.jobs.size === 0) {
      clearInterval(this.timer);
      this.timer = undefined;
    }
    if (job.isWanted()) job.onEnd(success);
  },
};

/** Starts to copy the structure of an incident; the groups tab reads in the store how that goes. */
export const incidentClone = async (incident: string, dispatch: Dispatch) => {
  const entry = { targetId: incident, title: i18n.t('notification:taskTitle:incidentCloning'), timestamp: Date.now() };
  const record = (id: string, status: number) => dispatch(updateTaskStatus(id, { ...entry, id, status }));
  try {
    const { task_id: id } = await IncidentApi.cloneIncident(incident);
    if (!id) throw new RequestError('The server did not name the task');
    TaskSupervisor.add(id, (success) => dispatch(success ? taskCompleted(id) : taskErrored(id)));
    // An earlier attempt may have left its failure under the incident's own JID.
    dispatch(taskErrored(incident));
    record(id, ServerTask.IN_PROGRESS);
  } catch {
    dispatch(notice(i18n.t('mobile:errorCloneIncident')));
    record(incident, ServerTask.ERROR);
  }
};
