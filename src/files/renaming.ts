/*
 * Asks for a new name and saves it, through an input dialog and a confirm question that can lead
 * back to each other. The typed text goes to submit, which either saves at once or first asks
 * about a changed ending. Declining that question calls rename again with a corrected suggestion,
 * and the save carries a callback that does so with the entered name and a reason.
 */
import { EXTENSION_VALIDATION_SKIP_WHITELIST, getFileName } from '../data/files/fileNames';
import { objectMeta } from '../data/files/requests';
import { attempt } from '../data/transfers/failure';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { dispatch } from '../store/access';
import { isNotEmpty } from '../ui/validators';
import type { Row } from './folder';

/** "plan" and ".pdf"; a name without a dot has no ending. */
const splitName = (name: string): [string, string] => {
  // The last dot decides: "a.tar.gz" becomes "a.tar" and ".gz", while ".env" becomes an empty name
  // and ".env".
  const dot = name.lastIndexOf('.');
  return dot < 0 ? [name, ''] : [name.slice(0, dot), name.slice(dot)];
};

const questionFor = (ending: string, newEnding: string) => {
  if (!ending) return 'common:msg:extension:add';
  return newEnding ? 'common:msg:extension:change' : 'common:msg:extension:remove';
};

/** Asks for another name. Whoever changes its ending is asked once more: the file may open in another app then, or not at all. */
export const rename = (file: Row, suggested = getFileName(file), error?: string) => {
  // Kinds on the skip list are saved without the question about endings, and their whole name is
  // selected for overwriting, not just the part before the dot.
  const hasEnding = !EXTENSION_VALIDATION_SKIP_WHITELIST.get(file.type);
  const save = (name: string) => {
    const again = (reason: string) => rename(file, name, reason);
    void dispatch(attempt(() => objectMeta(file.jid, { name }), again));
    return true;
  };
  const submit = (text: string) => {
    const name = text.trim();
    // Compared with the file's own name, not with the suggestion, so a retry after a changed
    // ending still counts as a change.
    const [, ending] = splitName(getFileName(file));
    const [newName, newEnding] = splitName(name);
    if (!hasEnding || ending === newEnding) return save(name);
    const question = i18n.t(questionFor(ending, newEnding), { ext: ending, newExt: newEnding });
    dispatch(
      showModal({
        type: 'confirm',
        label: `${question}\n\n${i18n.t('common:msg:extension:warning')}`,
        onSubmit: () => save(name),
        // Keeps the new name but puts the old ending back: "plan.pdf" changed to "draft.txt" and
        // then declined suggests "draft.pdf".
        handleRequestClose: () => rename(file, newName + ending),
      }),
    );
    // Nothing has been saved yet; the outcome now depends on the confirm question shown above.
    return false;
  };
  dispatch(
    showModal({
      type: 'input',
      label: i18n.t('common:actions:rename'),
      value: suggested,
      error,
      clearText: true,
      validators: [isNotEmpty],
      selection: { start: 0, end: hasEnding ? splitName(suggested)[0].length : suggested.length },
      onSubmit: submit,
    }),
  );
  // Passed on as the result of a menu entry, where true would close the menu.
  return false;
};
