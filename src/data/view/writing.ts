const open = new Set<object>();
let waiting: (() => void)[] = [];

/** The form of a report tells when somebody begins to write there, and when that is over. */
export const setWriting = (form: object, isWriting: boolean) => {
  if (isWriting) open.add(form);
  else open.delete(form);
  if (open.size > 0) return;
  const due = waiting;
  waiting = [];
  for (const work of due) work();
};

/** For what takes people to another screen unasked: what they have typed is only in the form, and would go with it. */
export const afterWriting = (work: () => void) => {
  if (open.size > 0) waiting.push(work);
  else work();
};
