import { sameLogin } from '../../core/loginNumber';
import { untilAnswered } from '../../net/question';
import { RequestError } from '../../net/request';
import { CrashReporter } from '../../platform/crash';
import { dispatch } from '../../store/access';
import type { Pushes } from '../pushes';
import { getSitrep } from './actions';

/** Report → the last word that it has changed: only after that one is it asked for until there is an answer. */
const lastWord = new Map<string, symbol>();

const follow = async (jid: string) => {
  const [mine, isSameLogin] = [Symbol(jid), sameLogin()];
  lastWord.set(jid, mine);
  const ask = async () => {
    const failure = await dispatch(getSitrep(jid));
    if (failure) throw failure;
  };
  await untilAnswered(ask, () => isSameLogin() && lastWord.get(jid) === mine);
};

/** A report that has come or changed is loaded anew. */
export const receiveSitreps = (sitreps: Pushes['sitrep'][]) => {
  for (const jid of new Set(sitreps.map((sitrep) => sitrep.jid)))
    void follow(jid).catch((error) => error instanceof RequestError || CrashReporter.report(error));
};
