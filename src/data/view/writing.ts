import { holdPage } from '../../platform/browserPage';

/** What somebody writes in → what lets the page go when that is over. */
const open = new Map<object, () => void>();
let waiting: (() => void)[] = [];

export const isWriting = () => open.size > 0;

/** The form of a report, and a window for notes, tell when somebody begins to write there, and when that is over. */
export const setWriting = (form: object, hasBegun: boolean) => {
  if (hasBegun) open.set(form, open.get(form) ?? holdPage());
  else {
    open.get(form)?.();
    open.delete(form);
  }
  if (isWriting()) return;
  const due = waiting;
  waiting = [];
  for (const work of due) work();
};

/** For what takes people to another screen unasked: what they have typed is only in the form, and would go with it. */
export const afterWriting = (work: () => void) => {
  if (isWriting()) waiting.push(work);
  else work();
};
