import type { FormMessage, FormValues } from '../src/data/reports/formContract';

/** What the app has written into the page before this script. */
declare const formValues: FormValues;

declare global {
  interface Window {
    /** The form's own object; each form adds what it wants to be told. */
    qm: Record<string, any>;
    qmApi: typeof qmApi;
    qmAutosave?: (isForDraft: boolean) => void;
    _onCloseCallback: () => void;
  }
}

type Host = { ReactNativeWebView: { postMessage(text: string): void } };
const post = (message: unknown) => (window as unknown as Host).ReactNativeWebView.postMessage(String(message));
const send = (message: FormMessage) => post(JSON.stringify(message));
/** Leaves the page time to finish what it is doing. */
const sendSoon = (message: FormMessage) => void setTimeout(send, 100, message);

/** "qm.showMeta" is a member of the form's own object. */
const answer = (callbackName: string, text: string): void => window.qm[callbackName.split('.')[1]](text);

/** Nothing in the app needs to hear of these. */
const UNHEARD = ['onEdit', 'onCancel', 'onSave', 'onSetAttribute', 'onSetAttributes', 'onDestroy', 'addFile', 'fetchFile', 'getMediaUrl'];
const logged = [...UNHEARD, 'action', 'setAttribute', 'setStatus', 'setMode'].map((name) => [name, () => console.log(name)] as const);

/**
 * The app has asked for the text only to keep it. A form may take its time for the answer, or have none: what somebody then saves there
 * is no answer to what the app asks for now and then, so that has a mark of its own.
 */
const isForDraft = { save: false, autosave: false };
type Answer = keyof typeof isForDraft;
/** Whether the app saves it now. */
const give = (type: Answer) => (data: string) => {
  const saves = !isForDraft[type];
  isForDraft[type] = false;
  send({ type: saves ? type : 'draft', data });
  return saves;
};

const qmApi = {
  ...Object.fromEntries(logged),
  ready: () => {},
  onUpdate: () => {},

  getStatuses: () => formValues.statuses,
  getMeta: (callbackName: string) => answer(callbackName, formValues.meta),
  getMetaLocation: (callbackName: string) => answer(callbackName, formValues.metaLocation),
  getStatus: (callbackName: string) => answer(callbackName, formValues.status),
  getMode: () => formValues.mode,
  load: () => formValues.data,

  save: give('save'),
  autosave: give('autosave'),
  isDraft: () => formValues.isDraft,
  /** The next text that the form gives in this way stays on this device, or does not. */
  askForDraft: (asks: boolean, answer: Answer = 'save') => (isForDraft[answer] = asks),
  onClose: () => sendSoon({ type: 'onClose' }),
  addImage: (uid: string | undefined, callbackName: string) => send({ type: 'addImage', uid, callbackName }),
  removeFile: (uid: string, callback: string) => sendSoon({ type: 'removeFile', uid, callback }),
  fetchImage: (uid: string, callback: string) => sendSoon({ type: 'fetchImage', uid, callback }),
  setMetaLocation: (str: string) => sendSoon({ type: 'setMetaLocation', str }),
  pickLocation: (str: string, callback: string) => send({ type: 'pickLocation', data: { str, callback } }),
  autoLocation: (callbackName?: string) => callbackName && sendSoon({ type: 'autoLocation', data: { callbackName } }),
  alert: () => send({ type: 'alert' }),
  confirm: () => send({ type: 'confirm' }),
  promptButtons: (msg: string, buttons: string, callback: string) => send({ type: 'promptButtons', msg, callback, buttons }),
};

Object.assign(window, { PLATFORM: 'android', postMessage: post, qmApi, _onCloseCallback: qmApi.onClose });
