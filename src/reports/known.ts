import coerce from 'semver/functions/coerce';
import gte from 'semver/functions/gte';
import { bareJid } from '../core/jid';
import type { State } from '../store/access';
import type { Known } from './rules';

/** From this version on the server itself finds out whether somebody else has saved since an editing began. */
const comparesVersions = ({ capabilities }: State) => gte(coerce(capabilities.Objects?.SitReps.Version) ?? '0.0.0', '1.666.0');

/** What the store has for the form of a report. */
export const knownOf = (state: State, jid: string, type: string): Known => {
  const object = state.objects.get(jid);
  return {
    report: state.sitreps[jid],
    object,
    template: state.sitrepTemplates[type],
    type: state.sitrepTypes[type],
    comparesVersions: comparesVersions(state),
    isMine: bareJid(object?.modified_by ?? '') === state.me,
  };
};
