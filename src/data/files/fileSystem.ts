import { i18n } from '../../i18n';
import { RequestError } from '../../net/request';
import { createSerial } from '../../platform/serial';
import { dispatch, type Thunk } from '../../store/access';
import { failureText } from '../transfers/failure';
import { ACTION, getActionMeta, getActions, isDisabled, isOffered, type Action, type ActionMeta, type Subject } from './actionRules';
import { ACTION_TASKS } from './actionTasks';
import { chooser, type Answer } from './chooser';
import { QmObject } from './itemModels';
import type { NodeId } from './types';

type Callbacks = {
  /** Once for each action that has been done, with the object that is in the folder afterwards. */
  onSuccess?: (jid?: string) => void;
  /** Once for each that has failed. */
  onFailure?: (message: string, jid: string | undefined, action: Action) => void;
};
/** An object and what can be chosen for it. */
type WorkRequest = { meta: ActionMeta; actions: Action[] };
/** Answers in place of the user; gives nothing to let the user be asked. */
type AnswerFunction = (request: WorkRequest) => Answer | undefined;

/** The order in which the user sees them. */
const SHOWN = [...[ACTION.SELECT, ACTION.COPY, ACTION.MOVE, ACTION.SHARE_EDIT, ACTION.SHARE_READ_ONLY], ...[ACTION.PUBLISH, ACTION.UPDATE]];

const createRequest = (subject: Subject, setJid: string, nodeId: NodeId | undefined, wanted: Set<Action>): WorkRequest => {
  const meta = getActionMeta(subject, setJid, nodeId);
  return { meta, actions: SHOWN.filter((action) => wanted.has(action) && isOffered(meta, action)) };
};

/** Everything that is done with files is done one after another, whoever has asked for it. */
const inTurn = createSerial();

const run = async ({ meta, actions }: WorkRequest, action: Action, { onSuccess, onFailure }: Callbacks) => {
  try {
    // It was offered when it was chosen, and my rights have changed since.
    if (!actions.includes(action)) throw new RequestError('No right', { reason: i18n.t('common:msg:noPermissionsForSelection') });
    if (isDisabled(meta, action)) throw new RequestError('Nothing to do', { reason: i18n.t('common:err:alreadyThere') });
    const jid = await ACTION_TASKS[action]!(meta);
    onSuccess?.(jid);
  } catch (error) {
    onFailure?.(failureText(error), meta.fileJid, action);
  }
};

/** Asks about each object, unless an earlier answer holds for it too. */
const choose = async (requests: WorkRequest[], answerFor: AnswerFunction) => {
  const chosen: [WorkRequest, Action][] = [];
  let forAll = true;
  let pending = requests;
  while (pending.length > 0) {
    const [request] = pending;
    const answer: Answer = answerFor(request) ?? (await chooser.ask({ ...request, forAll: requests.length > 1 ? forAll : undefined }));
    forAll = answer.forAll;
    const { action } = answer;
    const meant = action ? pending.filter((other) => other === request || (forAll && other.actions.includes(action))) : [request];
    if (action) for (const one of meant) chosen.push([one, action]);
    pending = pending.filter((other) => !meant.includes(other));
  }
  return chosen;
};

const sendAll =
  (requests: WorkRequest[], callbacks: Callbacks, answerFor: AnswerFunction): Thunk<Promise<void>> =>
  async (_, getState) => {
    const chosen = await choose(requests, answerFor);
    const work = chosen.map(([request, action]) =>
      inTurn(async () => {
        // The next person to sign in has not asked for it.
        getState();
        await run(request, action, callbacks);
      }),
    );
    await Promise.all(work);
  };

/** Copies, moves, shares, publishes and changes files, as far as the rights allow. */
export const FileSystem = {
  /** Does with each object what the answer function or the user chooses. It tells of each outcome, and ends when all is done. */
  send: (
    setJid: string,
    nodeId: NodeId | undefined,
    subjects: Subject[],
    wanted: Set<Action>,
    callbacks: Callbacks = {},
    answerFor: AnswerFunction = () => undefined,
  ): Promise<void> => {
    const requests = subjects.map((subject) => createRequest(subject, setJid, nodeId, wanted));
    return dispatch(sendAll(requests, callbacks, answerFor));
  },

  /** Only asks. What lies there already needs no question. */
  showOptionsForFile: async (subject: Subject, setJid: string, nodeId: NodeId, wanted: Set<Action>): Promise<Answer> => {
    const request = createRequest(subject, setJid, nodeId, wanted);
    return request.actions.includes(ACTION.SELECT) ? { action: ACTION.SELECT, forAll: true } : chooser.ask(request);
  },

  getActions,

  canPublishTo: (setJid?: string | null, nodeId?: NodeId | null): boolean => {
    if (!setJid || !nodeId) return false;
    const anything = new QmObject(undefined, '', undefined, '');
    return !!getActions(anything, setJid, nodeId, new Set([ACTION.PUBLISH]))[ACTION.PUBLISH];
  },
};
