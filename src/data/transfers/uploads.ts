/*
 * Keeps what the app shows of each upload, its card, in the store. UploadTask dispatches the
 * actions below: an update when it begins or goes on, a new state when it fails, a delete when it
 * ends or somebody signs out. The update has to come first, since it alone enters the id in the
 * order.
 */
import { without } from '../../core/without';
import { slice } from '../../store/slice';

export type Upload = {
  name: string;
  path: string;
  type: string;
  state: number;
  progress: number;
  /** Why it has failed. */
  reason?: string;
};
/** `tasks` are the ids in the order in which they came. */
type Uploads = { tasks: string[]; details: Record<string, Partial<Upload>> };

type UploadAction =
  | { type: 'UPDATE_UPLOAD'; id: string; name: string; path: string; fileType: string; state: number }
  | { type: 'UPDATE_UPLOAD_PROGRESS'; id: string; progress: number; state: number }
  | { type: 'UPDATE_UPLOAD_STATE'; id: string; state: number; reason?: string }
  | { type: 'DELETE_UPLOAD_FILE'; id: string };

const START: Uploads = { tasks: [], details: {} };

/**
 * Drops the old reason unless the change brings one, so a card that failed and goes on shows no
 * stale text. Everything else that the change does not name stays.
 */
const describe = ({ tasks, details }: Uploads, id: string, change: Partial<Upload>) => ({
  tasks,
  details: { ...details, [id]: { ...details[id], reason: undefined, ...change } },
});

export const uploads = slice<Uploads, UploadAction>(START, {
  // A second try keeps its place in the order and its progress: a card at 30 percent goes on from
  // 30.
  UPDATE_UPLOAD: (current, { id, name, path, fileType, state }) => ({
    ...describe(current, id, { name, path, type: fileType, state }),
    tasks: current.tasks.includes(id) ? current.tasks : [...current.tasks, id],
  }),
  UPDATE_UPLOAD_PROGRESS: (current, { id, progress, state }) => describe(current, id, { progress, state }),
  UPDATE_UPLOAD_STATE: (current, { id, state, reason }) => describe(current, id, { state, reason }),
  DELETE_UPLOAD_FILE: ({ tasks, details }, { id }) => ({
    tasks: tasks.filter((task) => task !== id),
    details: without(details, id),
  }),
  CLEAR_STATE: () => START,
});

/**
 * Returns the record as it is, but has the compiler check it against the known actions.
 */
const action = <A extends UploadAction>(record: A) => record;

export const UploadActions = {
  update: (id: string, name: string, path: string, fileType: string, state: number) =>
    action({ type: 'UPDATE_UPLOAD', id, name, path, fileType, state }),
  updateProgress: (id: string, progress: number, state: number) => action({ type: 'UPDATE_UPLOAD_PROGRESS', id, progress, state }),
  updateState: (id: string, state: number, reason?: string) => action({ type: 'UPDATE_UPLOAD_STATE', id, state, reason }),
  delete: (id: string) => action({ type: 'DELETE_UPLOAD_FILE', id }),
};
