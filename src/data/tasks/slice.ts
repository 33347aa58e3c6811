import { without } from '../../core/without';
import { slice } from '../../store/slice';

/** A long job of the server as its writer describes it. */
type TaskRecord = Record<string, any>;

type TasksAction = { type: 'UPDATE_TASK_STATUS'; id: string; data: TaskRecord } | { type: 'TASK_COMPLETED' | 'TASK_ERRORED'; id: string };

export const tasks = slice<Record<string, TaskRecord>, TasksAction>(
  {},
  {
    UPDATE_TASK_STATUS: (records, { id, data }) => (id ? { ...records, [id]: { ...records[id], ...data } } : records),
    TASK_COMPLETED: (records, { id }) => without(records, id),
    TASK_ERRORED: (records, { id }) => without(records, id),
    CLEAR_STATE: () => ({}),
  },
);

const action = (record: TasksAction) => record;

export const updateTaskStatus = (id: string, data: TaskRecord) => action({ type: 'UPDATE_TASK_STATUS', id, data });
export const taskCompleted = (id: string) => action({ type: 'TASK_COMPLETED', id });
export const taskErrored = (id: string) => action({ type: 'TASK_ERRORED', id });
