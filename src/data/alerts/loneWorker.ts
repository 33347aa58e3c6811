import { insist } from '../../core/insist';
import { sameLogin } from '../../core/loginNumber';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, isRefusal, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';

/** An older sign of life must not call off the search for somebody who has fallen since. */
const GOOD_FOR = 120_000;

/** Tells the server that a lone worker is well. Its next state shows whether it has arrived. */
export class LoneWorkerService {
  /** Ends when the server has answered, or when the sign of life is too old. */
  async checkIn() {
    const [isSame, until] = [sameLogin(), Date.now() + GOOD_FOR];
    const path = buildEndpoint(ApiEndpoints.VIGILANCE_CHECKIN);
    const attempt = (signal: AbortSignal) => fetchAccepted(path, post(undefined, { signal }), Math.max(0, until - Date.now()));
    await insist({ attempt, isAnswer: isRefusal, isWanted: () => isSame() && Date.now() < until }).catch(() => undefined);
  }
}
