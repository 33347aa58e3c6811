import debounce from 'lodash/debounce';
import { flashMessage, flashRefusal } from '../core/flashMessage';
import { isRecord, uuid } from '../core/utils';
import { removePlaceholder } from '../data/files/actions';
import type { NodeId, ObjectRecord } from '../data/files/types';
import { myPrimaryResource } from '../data/positions/selectors';
import { getSitrep, getSitrepTemplate, submitSitrep, updateSitrep } from '../data/reports/actions';
import { setEdited } from '../data/reports/conflicts';
import type { FormMessage } from '../data/reports/formContract';
import { newRecord, updateRecord } from '../data/reports/records';
import type { ReportFile, Sitrep } from '../data/reports/slices';
import { untouchedFiles } from '../data/reports/unsent';
import { fetchListingsOf } from '../data/sets/loading';
import { setByJid } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { failureText, tellUnkept } from '../data/transfers/failure';
import { setWriting } from '../data/view/writing';
import { i18n } from '../i18n';
import { onReturn } from '../net/question';
import { OfflineRequestType, queueRequest } from '../net/queue';
import { isRefusal } from '../net/request';
import { AppState } from '../platform/appState';
import { CrashReporter } from '../platform/crash';
import { Events } from '../platform/events';
import { FileError } from '../platform/files';
import { createListeners } from '../platform/subscription';
import { dispatch, state } from '../store/access';
import { drafts } from './drafts';
import { pageCall } from './page';
import { PagePictures } from './pagePictures';
import { fileOf } from './pictures';
import { CLOSED, follow, isGone, named, reading, takenUp, type FormState, type Known, type Wanted } from './rules';

export type Opener = Wanted & {
  nodeId?: NodeId;
  /** In whose container a new report is put. */
  set?: SetRecord;
  container?: 'share' | 'archive';
  /** Gets the name of a new report, and later the one that the server gives it. */
  onCreate?: (jid: string) => void;
  updateJid?: (jid: string) => void;
  onRequestClose?: () => void;
};

/** What the page waits for, and which of its functions gets the answer. */
type Question =
  | { kind: 'picture'; uid: string; callback: string }
  | { kind: 'place'; start: [lon: number, lat: number]; callback: string }
  | { kind: 'prompt'; message: string; buttons: string[]; callback: string };

type Shown = FormState & {
  question?: Question;
  /** Why the report or its form is not there. */
  failure?: 'unreachable' | 'refused';
};

/** What the report is called now. */
export const jidOf = ({ adopted, wanted, created }: Shown) => adopted ?? wanted?.jid ?? created;

const AUTOSAVE_MS = 15_000;
const RELOAD_MS = 1000;
/** A page that says nothing for so long after "Cancel" will not do so any more. */
const ANSWER_MS = 2000;

/** What a page says may be anything. */
const parse = (text?: string): unknown => {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
};
const isPoint = (value: unknown): value is [number, number] => Array.isArray(value) && value.length === 2 && value.every(Number.isFinite);

type Request = Parameters<typeof queueRequest>[0];

/** One report while its form is open: joins the page to the store. */
export class ReportForm {
  state: Shown = CLOSED;
  /** Runs script in the page that is shown. */
  private run: (script: string) => void = () => {};
  private opener: Opener = { sitrepType: '' };
  private known: Known = { comparesVersions: true, isMine: false };
  private readonly file = (uid: string) => this.state.sitrep?.files?.find((one) => one.uid === uid);
  private readonly pictures = new PagePictures(this.file, (callback, text) => this.answer(callback, text));
  private added = new Map<string, ReportFile>();
  private removed = new Map<string, ReportFile>();
  /** A new report that the device could not note down: its next save is still its first. */
  private unsaved?: Request;
  /** What the page has saved by itself while somebody was being asked whose text counts. */
  private held?: string;
  private cancelledAt = Infinity;
  private timer?: ReturnType<typeof setInterval>;
  private readonly changed = createListeners<void>();

  readonly subscribe = (listener: () => void) => this.changed.add(listener).remove;
  readonly getState = () => this.state;

  private set(changes: Partial<Shown>) {
    const before = this.state;
    this.state = { ...before, ...changes };
    if (this.state.mode !== before.mode) this.modeChanged();
    this.changed.emit();
  }

  readonly start = (run: (script: string) => void) => {
    this.run = run;
    // What the store has may be old.
    if (this.opener.jid && this.state.loaded) this.load();
    const listeners = [
      Events.addListener('connected', (isConnected) => isConnected && this.load()),
      Events.addListener<{ oldJid: string; file: Sitrep }>('sitrepSync', this.checkSync),
    ];
    // A short loss of the network can end the way of a picture, and the session does not notice.
    const stopWaiting = onReturn(() => this.pictures.fetchMissing());
    const appState = AppState.add((to) => to === 'background' && this.askForDraft());
    return () => {
      appState.remove();
      stopWaiting();
      listeners.forEach(Events.removeListener);
      this.load.cancel();
      this.opener = { sitrepType: '' };
      clearInterval(this.timer);
      this.tellEdited(false);
      // It stands in its folder, and would be gone after a restart.
      if (this.unsaved) dispatch(removePlaceholder(this.unsaved.sitrep.jid));
    };
  };

  /** Called with each change of the store or of what is wanted. */
  follow(opener: Opener, known: Known) {
    this.opener = opener;
    this.known = known;
    const { jid, sitrepType, sitrepName } = opener;
    const wasLoaded = this.state.loaded;
    const { form, todo } = follow(this.state, { jid: jid || undefined, sitrepType, sitrepName }, known);
    if (form !== this.state) this.set(form);
    if (form.loaded && !wasLoaded) this.takeUpDraft();
    if (todo === 'load') {
      this.forgetFiles();
      this.load();
    }
    if (todo === 'close') {
      flashMessage(i18n.t('mobile:itemWasDeleted'));
      this.requestClose();
    }
  }

  /** Once at a time: an opening, a new connection and a change of what is wanted may all ask for it. */
  readonly load = debounce(
    async () => {
      const { jid, sitrepType } = this.opener;
      const name = this.state.adopted ?? (jid || '');
      if (this.state.failure) this.set({ failure: undefined });
      const error = await dispatch(name.includes('@') ? getSitrep(name) : getSitrepTemplate(sitrepType)).catch(CrashReporter.report);
      const { sitreps, sitrepTemplates } = state();
      const isThere = sitrepTemplates[sitrepType] && (!name || sitreps[name]);
      if (!isThere) this.set({ failure: error && !isRefusal(error) ? 'unreachable' : 'refused' });
      // Whoever reads or writes it is told when it lies in the bin.
      if (!error && name.includes('@')) await dispatch(fetchListingsOf(name));
    },
    RELOAD_MS,
    { leading: true },
  );

  private startTimer() {
    clearInterval(this.timer);
    if (this.state.mode === 'edit') this.timer = setInterval(this.runAutosave, AUTOSAVE_MS);
  }
  private modeChanged() {
    this.startTimer();
    this.tellEdited(this.state.mode === 'edit');
  }
  private tellEdited(isEditing: boolean) {
    setWriting(this, isEditing);
    const jid = jidOf(this.state);
    if (jid) dispatch(setEdited(jid, isEditing)).catch(CrashReporter.report);
  }

  /** One that has no name yet is known by its kind and place. */
  private key() {
    const { sitrepType, set } = this.opener;
    return jidOf(this.state) ?? `${sitrepType} ${set?.jid ?? ''}`;
  }
  /** Before the screen may go without a word. */
  askForDraft() {
    if (this.state.mode === 'edit') this.run('qmApi.askForDraft(true); qm.save()');
  }
  private keepDraft(text: string) {
    const [data, { mode, sitrep, location }] = [parse(text), this.state];
    if (mode !== 'edit' || !sitrep || !isRecord(data)) return;
    drafts().set(this.key(), { sitrep: { ...sitrep, ...location, data }, added: new Map(this.added), removed: new Map(this.removed) });
  }
  private takeUpDraft() {
    const draft = drafts().get(this.key());
    if (!draft) return;
    this.added = new Map(draft.added);
    this.removed = new Map(draft.removed);
    this.set(takenUp(this.state, { ...draft.sitrep, name: this.state.sitrep?.name }, this.known));
  }

  /** One that has crashed would do so again, so it waits until somebody asks for it. */
  readonly onEnd = (hasCrashed: boolean) => {
    if (!hasCrashed) return this.renewPage();
    CrashReporter.report(new Error('The page of a form has crashed'));
    return this.set({ page: { ...this.state.page, hasCrashed } });
  };
  /** The next page begins with the last text that the app has heard of. */
  readonly renewPage = () => {
    const { page, mode, sitrep, location } = this.state;
    this.cancelledAt = Infinity;
    this.set({ page: { round: page.round + 1, mode, sitrep: { ...sitrep!, ...location } } });
    this.takeUpDraft();
  };

  readonly requestClose = () => this.opener.onRequestClose?.();

  readonly runAutosave = () => {
    // The first save of a new report loads the page anew, and what has been asked for would have nowhere to go.
    const { question, asksToOverwrite } = this.state;
    if (question || asksToOverwrite) return;
    // A page can crash at any time. Where the form does not save itself, its text stays on this device.
    const isForDraft = !this.known.type?.options?.autosave;
    this.run(`qmApi.askForDraft(${isForDraft}, 'autosave'); window.qmAutosave && qmAutosave(${isForDraft})`);
  };

  readonly edit = () => {
    this.set({ mode: 'edit' });
    this.beginEditing();
  };
  /** The page stays as it is, so that nobody loses the place where they were reading. */
  private beginEditing() {
    this.run(`qmApi.getMode = () => 'edit'; qm.edit()`);
  }
  /** Somebody may have pressed the pencil before the page was there. */
  readonly onLoad = () => {
    if (this.state.mode !== this.state.page.mode) this.beginEditing();
  };

  /** A form that fails to save says so with a text that is no data. */
  readonly save = () => {
    // Its answer may take a while, and would go with a page that an autosave loads anew.
    this.startTimer();
    this.run(`qmApi.askForDraft(false); try { qm.save() } catch { qmApi.save('') }`);
  };

  /** The form knows whether there is anything to lose. One that cannot be closed must not hold anybody. */
  readonly handleCancel = () => {
    if (!this.state.loaded || this.state.page.hasCrashed) return this.requestClose();
    if (Date.now() - this.cancelledAt > ANSWER_MS) return this.endEditing();
    this.cancelledAt = Math.min(this.cancelledAt, Date.now());
    return this.run(`try { qm.close('_onCloseCallback') } catch { _onCloseCallback() }`);
  };
  private endEditing() {
    this.cancelledAt = Infinity;
    drafts().delete(this.key());
    if (jidOf(this.state) && !this.unsaved) this.takeStored();
    else this.requestClose();
  }

  /** What has been added and removed since the last save belongs to an editing that is over. */
  private forgetFiles() {
    this.added = new Map();
    this.removed = new Map();
  }

  /** Gives up what has been typed for the last copy from the store. */
  readonly takeStored = () => {
    const { sitrep, page, pendingSitrep = page.sitrep } = this.state;
    this.forgetFiles();
    drafts().delete(this.key());
    this.held = undefined;
    const stored = { ...sitrep!, ...pendingSitrep, files: pendingSitrep?.files ?? [] };
    this.set({ ...reading(this.state, stored), asksToOverwrite: false });
  };
  /** What was written here and not taken by the server has been given up. */
  readonly takeDropped = () => {
    this.set({ pendingSitrep: state().sitreps[jidOf(this.state) ?? ''] });
    this.takeStored();
  };
  readonly keepMine = () => {
    this.set({ asksToOverwrite: false });
    const { held } = this;
    this.held = undefined;
    if (held) this.saveSitrep(held, true);
  };

  private saveSitrep(text: string, isAutosave: boolean) {
    const data = parse(text);
    const isLost = isGone(this.state, this.opener, this.known);
    // Of a report that is gone only what its writer saves goes out: the server refuses it, and it can be kept elsewhere.
    if (!isRecord(data) || (isLost && isAutosave)) {
      if (!isAutosave) flashMessage(i18n.t('common:err:failedToSave'));
      return;
    }
    const { sitrep = { jid: '' }, pendingSitrep, location } = this.state;
    const { sitrepType: sitreptype, set, container = 'share', nodeId } = this.opener;
    const filled = { data, ...location, files_added: [...this.added.values()], files_removed: [...this.removed.values()], sitreptype };
    this.forgetFiles();
    const key = this.key();
    const jid = jidOf(this.state);
    const version = this.known.comparesVersions ? sitrep.version : (pendingSitrep?.version ?? sitrep.version);
    const record = jid
      ? updateRecord(jid, version, filled)
      : newRecord(state(), { name: sitrep.name, nodeId, owner: set?.jid ?? '' }, filled);

    // The files are there at once, too: the server's list of them comes only with its next copy.
    const files = untouchedFiles(sitrep.files, { files_removed: filled.files_removed });
    const saved = { ...sitrep, ...record, files };
    // One that is gone would come back on this device alone.
    if (!isLost) dispatch(updateSitrep({ ...record, files, pendingSubmit: false, refused: undefined }));
    this.set({ sitrep: saved, ...(!jid && { created: record.jid }) });
    const first = { type: OfflineRequestType.SITREP, sitrep: record, setOpts: { set: set?.jid, container, node: nodeId } };
    const again = this.unsaved ? { ...this.unsaved, sitrep: { ...this.unsaved.sitrep, ...record } } : undefined;
    const request = jid ? (again ?? { type: OfflineRequestType.SITREP_UPDATE, sitrep: record }) : first;
    void this.noteDown(request, isAutosave, key);
  }

  /** What shows as saved has to be there after a restart, too. Until then the text stays where it was written. */
  private async noteDown(request: Request, isAutosave: boolean, key: string) {
    const { jid, files_added, files_removed } = request.sitrep as Sitrep;
    const isNew = request.type === OfflineRequestType.SITREP;
    const byName = (files: ReportFile[] = []) => files.map((file) => [file.uid!, file] as const);
    try {
      await queueRequest(request);
      this.unsaved = undefined;
      for (const name of [key, jid]) drafts().delete(name);
    } catch (error) {
      CrashReporter.report(error);
      flashRefusal(i18n.t('common:err:failedToSave'), error instanceof FileError ? failureText(error) : '');
      this.added = new Map([...byName(files_added), ...this.added]);
      this.removed = new Map([...byName(files_removed), ...this.removed]);
      if (isNew) this.unsaved = request;
      return;
    }
    if (!isAutosave) this.set(reading(this.state, this.state.sitrep!));
    if (isNew) this.opener.onCreate?.(jid);
  }

  readonly handleConfirmSubmit = () => {
    const { sitrep } = this.state;
    if (!sitrep) return;
    const { jid, version } = sitrep;
    dispatch(submitSitrep(sitrep));
    const submission = { jid, substate: '1', version, dept: state().defaultDept };
    queueRequest({ type: OfflineRequestType.SITREP_SUBSTATE, sitrep: submission }).catch((error) => {
      tellUnkept(error);
      dispatch(updateSitrep({ jid, pendingSubmit: false }));
    });
  };

  /** The server has named a report that was new here. */
  private readonly checkSync = ({ oldJid, file }: { oldJid: string; file: Sitrep }) => {
    if (this.state.adopted || jidOf(this.state) !== oldJid) return;
    const { mode, sitrep } = this.state;
    const adopted = named(sitrep, file);
    this.set({ adopted: file.jid, pendingSitrep: adopted, sitrep: adopted, asksToOverwrite: false });
    if (mode === 'edit') this.tellEdited(true);
    this.opener.updateJid?.(file.jid);
  };

  private answer(callback: string | undefined, text: string) {
    if (callback) this.run(pageCall(callback, text));
  }

  /** Takes the picture for which the page has asked. */
  readonly handleFileSelect = async (picked: ReportFile | ObjectRecord) => {
    const { question } = this.state;
    if (question?.kind !== 'picture') return;
    const { uid, callback } = question;
    try {
      const file = await fileOf(picked, uid);
      const { sitrep, mode } = this.state;
      if (mode !== 'edit') throw new Error('The report has been saved without it');
      this.pictures.pick(uid);
      this.added.set(uid, file);
      // It takes the place of one that the page has just removed.
      this.removed.delete(uid);
      this.set({ sitrep: { ...sitrep!, files: [...(sitrep?.files ?? []).filter((one) => one.uid !== uid), file] } });
      this.answer(callback, uid);
    } catch {
      flashMessage(i18n.t('mobile:fetchingWhiteboardFailed'));
    }
  };

  readonly handlePickLocation = ({ latitude, longitude }: { latitude: number; longitude: number }) => {
    const { question } = this.state;
    this.set({ location: { latitude, longitude }, question: undefined });
    this.answer(question?.callback, `[${latitude},${longitude}]`);
  };

  readonly onPressPromptButton = (label: string) => {
    this.answer(this.state.question?.callback, label);
    this.closeQuestion();
  };
  readonly closeQuestion = () => this.set({ question: undefined });

  private whereToStart(text?: string): [number, number] {
    const point = parse(text);
    if (isPoint(point)) return [point[1], point[0]];
    const { activeGroups, me } = state();
    const { longitude, latitude } = setByJid(state(), activeGroups[0]) ?? setByJid(state(), me) ?? {};
    const { lon = 0, lat = 0 } = myPrimaryResource(state()) ?? {};
    return longitude && latitude ? [Number(longitude), Number(latitude)] : [Number(lon), Number(lat)];
  }

  readonly onMessage = (text: string) => {
    const message = parse(text) as FormMessage | undefined;
    this.cancelledAt = Infinity;
    switch (message?.type) {
      case 'save':
        return this.saveSitrep(message.data, false);
      case 'draft':
        return this.keepDraft(message.data);
      case 'autosave':
        if (!this.state.asksToOverwrite) return this.saveSitrep(message.data, true);
        this.held = message.data;
        return undefined;
      case 'fetchImage':
        return void this.pictures.fetch(message.uid, message.callback);
      case 'addImage':
        return this.set({ question: { kind: 'picture', uid: message.uid ?? uuid(), callback: message.callbackName } });
      case 'removeFile': {
        const file = this.file(message.uid);
        if (file) this.removed.set(message.uid, file);
        return undefined;
      }
      case 'pickLocation':
        return this.set({ question: { kind: 'place', start: this.whereToStart(message.data?.str), callback: message.data?.callback } });
      case 'autoLocation': {
        const { lat, lon } = myPrimaryResource(state()) ?? {};
        if (!lat || !lon || !message.data?.callbackName) return undefined;
        this.set({ location: { latitude: Number(lat), longitude: Number(lon) } });
        return this.answer(message.data.callbackName, `[${lat}, ${lon}]`);
      }
      case 'promptButtons': {
        const { msg, callback } = message;
        const buttons = parse(message.buttons);
        // Without a button nobody would get past it.
        return Array.isArray(buttons) && buttons.length > 0
          ? this.set({ question: { kind: 'prompt', message: String(msg), buttons: buttons.map(String), callback } })
          : undefined;
      }
      case 'onClose':
        return this.endEditing();
      default:
        return undefined;
    }
  };
}
