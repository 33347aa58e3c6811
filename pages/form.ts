// The app's own share of every form. A form is HTML with named fields, whose values are the report's data, and may hold
//   <select name="status">                     the statuses of its kind, when it names none itself
//   <fieldset data-pictures="NAME"> <button>   pictures, whose ids stand in the data under that name
//   <fieldset data-place>                      where it is, with <output>, <button data-do="map"> and <button data-do="here">
import type { FormTexts } from '../src/data/reports/formContract';
import style from './form.css';

declare const qmTexts: FormTexts;

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;
type Data = Record<string, any>;

const { qmApi } = window;
const make = <K extends keyof HTMLElementTagNameMap>(name: K, properties: Partial<HTMLElementTagNameMap[K]> = {}) =>
  Object.assign(document.createElement(name), properties);

// Before the department's own style, which may change it.
document.head.prepend(make('style', { textContent: style }));

let data: Data = {};
/** Where it is: the app keeps that beside the data. */
let place = '';
/** All that the app has, once the fields are filled: nobody has written anything before. */
let saved: string | undefined;
const pictures: Record<string, (source: string) => void> = {};

/** Other elements have names too, such as the one that tells how wide the page is. */
const fields = () => [...document.querySelectorAll<Field>('input, select, textarea')].filter(({ name }) => name);
const isBox = (field: Field): field is HTMLInputElement => field.type === 'checkbox' || field.type === 'radio';

/** Boxes of one name are one value: the chosen one, or a list of the ticked ones. */
const valueOf = (field: Field) => {
  if (!isBox(field)) return field.value;
  const chosen = fields().flatMap((one) => (one.name === field.name && isBox(one) && one.checked ? [one.value] : []));
  return field.type === 'radio' ? (chosen[0] ?? '') : chosen;
};
const collect = () => JSON.stringify({ ...data, ...Object.fromEntries(fields().map((field) => [field.name, valueOf(field)])) });
const written = () => collect() + place;

/** A text is seen whole, however long it is. */
const grow = (field: Field) => {
  if (!(field instanceof HTMLTextAreaElement)) return;
  field.rows = 1;
  field.style.height = 'auto';
  field.style.height = `${field.scrollHeight + 2}px`;
};

const showFields = () => {
  for (const field of fields()) {
    const value = data[field.name] ?? '';
    if (isBox(field)) field.checked = [value].flat().includes(field.value);
    else field.value = value;
    grow(field);
  }
};

/** Reading, nobody needs to see what has not been chosen. */
const isEmpty = (field: Field) => (isBox(field) ? !field.checked : !field.value);

const setMode = (isEditing: boolean) => {
  document.body.classList.toggle('editing', isEditing);
  for (const button of document.querySelectorAll<HTMLButtonElement>('fieldset button')) button.hidden = !isEditing;
  for (const field of fields()) {
    // What is only read can still be marked and copied.
    if ('readOnly' in field && !isBox(field)) field.readOnly = !isEditing;
    else field.disabled = !isEditing;
    field.closest('label')?.classList.toggle(isBox(field) ? 'off' : 'empty', isEmpty(field));
    grow(field);
  }
  for (const group of document.querySelectorAll('fieldset:not([data-place])'))
    group.classList.toggle('empty', !!group.querySelector('legend') && !group.querySelector('figure, :checked'));
};
const isEditing = () => document.body.classList.contains('editing');

const fillStatuses = () => {
  const select = document.querySelector<HTMLSelectElement>('select[name=status]');
  if (!select || select.options.length > 0) return;
  const statuses = Object.keys(JSON.parse(qmApi.getStatuses()) ?? {});
  select.append(...['', ...statuses].map((status) => new Option(status, status)));
};

const addPicture = (field: HTMLElement, uid: string) => {
  const name = field.dataset.pictures!;
  const figure = make('figure', { className: 'loading' });
  const image = make('img', { alt: field.querySelector('legend')?.textContent ?? '' });
  const remove = make('button', { type: 'button', textContent: qmTexts.remove, hidden: !isEditing() });
  remove.onclick = () => {
    data = { ...data, [name]: data[name].filter((one: string) => one !== uid) };
    figure.remove();
    qmApi.removeFile(uid, '');
  };
  pictures[uid] = (source) => {
    image.src = source;
    figure.className = '';
  };
  figure.append(image, remove);
  field.querySelector('legend')?.after(figure);
  qmApi.fetchImage(uid, `qm.pictures.${uid}`);
};

const startPictures = (field: HTMLElement, index: number) => {
  const name = field.dataset.pictures!;
  for (const uid of data[name] ?? []) addPicture(field, uid);
  // While somebody takes a photo, the system may end this page: then the next one gets it.
  const answer = `pictureAdded${index}`;
  window.qm[answer] = (uid: string) => {
    data = { ...data, [name]: [...(data[name] ?? []), uid] };
    addPicture(field, uid);
  };
  field.querySelector<HTMLButtonElement>(':scope > button')!.onclick = () => qmApi.addImage(undefined, `qm.${answer}`);
};

const startPlace = (field: HTMLElement) => {
  const output = field.querySelector('output')!;
  const button = (name: string) => field.querySelector<HTMLButtonElement>(`[data-do=${name}]`)!;
  let timer = 0;
  window.qm.showPlace = (text: string) => {
    clearTimeout(timer);
    const point: number[] | null = JSON.parse(text);
    place = point ? text : '';
    output.textContent = point ? point.map((degrees) => Number(degrees).toFixed(5)).join(', ') : '–';
  };
  button('map').onclick = () => qmApi.pickLocation(place, 'qm.showPlace');
  button('here').onclick = () => {
    // Without a position there is no answer.
    timer = window.setTimeout(() => (output.textContent = qmTexts.noPlace), 1000);
    qmApi.autoLocation('qm.showPlace');
  };
  qmApi.getMetaLocation('qm.showPlace');
};

window.qm = {
  pictures,
  edit: () => setMode(true),
  save: () => {
    if (qmApi.save(collect())) saved = written();
  },
  close: (callback: '_onCloseCallback') => {
    if (saved === undefined || written() === saved) return window[callback]();
    window.qm.answerClose = (answer: string) => answer === qmTexts.yes && window[callback]();
    return qmApi.promptButtons(qmTexts.discard, JSON.stringify([qmTexts.yes, qmTexts.no]), 'qm.answerClose');
  },
};

let lastTyped = 0;
const PAUSE_MS = 1000;

window.qmAutosave = (isForDraft) => {
  // Not in the middle of a word: after the first save of a new report the page is loaded anew.
  if (Date.now() - lastTyped < PAUSE_MS) return void setTimeout(window.qmAutosave!, PAUSE_MS, isForDraft);
  const now = written();
  if (!isEditing() || now === saved) return;
  qmApi.askForDraft(isForDraft, 'autosave');
  if (qmApi.autosave(collect())) saved = now;
};

addEventListener('input', ({ target }) => {
  lastTyped = Date.now();
  grow(target as Field);
});
// The phone has been turned, or the page has got its place on the screen only after its texts. Sizes must not change while they are told.
const sizes = new ResizeObserver((changes) => requestAnimationFrame(() => changes.forEach(({ target }) => grow(target as Field))));
// The Enter key would load another page in place of this one.
addEventListener('submit', (event) => event.preventDefault());

addEventListener('DOMContentLoaded', () => {
  data = JSON.parse(qmApi.load());
  fillStatuses();
  showFields();
  fields().forEach((field) => sizes.observe(field));
  document.querySelectorAll<HTMLElement>('[data-pictures]').forEach(startPictures);
  document.querySelectorAll<HTMLElement>('[data-place]').forEach(startPlace);
  saved = qmApi.isDraft() ? '' : written();
  setMode(qmApi.getMode() === 'edit');
  qmApi.ready();
});
