import debounce from 'lodash/debounce';
import { sameLogin } from '../core/loginNumber';
import { createLoader } from './question';
import { reportFault } from './request';

/** A loader for what is named one by one: the first is asked for at once, and what else a burst names when it is over. */
export const createBurstLoader = (
  load: (subjects: string[]) => Promise<unknown>,
  isMissing: (subject: string) => boolean,
  burst: number,
) => {
  const ask = createLoader(load);
  let waiting = new Set<string>();
  let current = sameLogin();

  const askForWaiting = async () => {
    const missing = [...waiting].filter(isMissing);
    waiting = new Set();
    if (missing.length > 0 && current()) await ask(missing);
  };
  const run = debounce(
    // What the server refuses is asked for when somebody names it again.
    () => void askForWaiting().catch(reportFault),
    burst,
    { leading: true },
  );

  return (subjects: string[]) => {
    if (!current()) [waiting, current] = [new Set(), sameLogin()];
    subjects.filter(isMissing).forEach((subject) => waiting.add(subject));
    if (waiting.size > 0) run();
  };
};
