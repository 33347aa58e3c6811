/** What the page with a form is told of its report. All are texts: the form reads those that hold JSON itself. */
export type FormValues = {
  statuses: string;
  meta: string;
  metaLocation: string;
  status: string;
  mode: 'view' | 'edit';
  data: string;
  /** Somebody has written it and not saved it yet. */
  isDraft: boolean;
};

/** What it tells the app. A callback is the name of a function of the page, which gets the answer. */
export type FormMessage =
  | { type: 'save' | 'autosave' | 'draft'; data: string }
  | { type: 'fetchImage' | 'removeFile'; uid: string; callback: string }
  | { type: 'addImage'; uid?: string; callbackName: string }
  | { type: 'pickLocation'; data: { str?: string; callback: string } }
  | { type: 'autoLocation'; data: { callbackName: string } }
  | { type: 'setMetaLocation'; str: string }
  | { type: 'promptButtons'; msg: string; callback: string; buttons: string }
  | { type: 'onClose' | 'alert' | 'confirm' };

/** Words of the app's own share of a form; the others are the department's. */
export type FormTexts = { remove: string; noPlace: string; discard: string; yes: string; no: string };
