import { insist } from '../../core/insist';
import { sameLogin } from '../../core/loginNumber';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWithTimeout, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';

/** An older sign of life must not call off the search for somebody who has fallen since. */
const GOOD_FOR = 120_000;

const isAnswer = (status?: number) => status !== undefined && status < 500;

/** Tells the server that a lone worker is well. Its next state shows whether it has arrived. */
export class LoneWorkerService {
  /** Ends when the server has answered, or when the sign of life is too old. */
  async checkIn() {
    const [isSame, until] = [sameLogin(), Date.now() + GOOD_FOR];
    const attempt = async (signal: AbortSignal) => {
      const { status } = await fetchWithTimeout(buildEndpoint(ApiEndpoints.VIGILANCE_CHECKIN), post(undefined, { signal }));
      if (!isAnswer(status)) throw new RequestError('The sign of life has not arrived', { status });
    };
    await insist({ attempt, isAnswer: () => false, isWanted: () => isSame() && Date.now() < until }).catch(() => undefined);
  }
}
