import { IntegrationTask, type IntegrationData, type TaskKind } from './integration';

let _sequence = 0;
const _tasks = new Map<string, IntegrationTask>();

/** Numbers the requests to outside services and hands each answer to the one that waits for it. */
export const TaskManager = {
  /** The caller starts the task. */
  create: (kind: TaskKind, data: IntegrationData) => {
    const sequence = _sequence++;
    const task = new IntegrationTask(kind, sequence, () => _tasks.delete(String(sequence)), data);
    _tasks.set(String(sequence), task);
    return task;
  },
  resolve: (sequence: string, data: unknown) => _tasks.get(sequence)?.complete(data),
};
