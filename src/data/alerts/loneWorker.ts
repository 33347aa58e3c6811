import { ApiEndpoints } from '../../net/endpoints';
import { fetchApi, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';

/** Tells the server that a lone worker is well. Its next state shows whether it has arrived. */
export class LoneWorkerService {
  async checkIn() {
    await fetchApi(buildEndpoint(ApiEndpoints.VIGILANCE_CHECKIN), post()).catch(() => undefined);
  }
}
