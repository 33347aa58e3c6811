import { ApiEndpoints } from '../../net/rest/endpoints';
import { fetchApi, post } from '../../net/rest/request';
import { buildEndpoint } from '../../net/rest/servers';

/** Tells the server that a lone worker is well. Its next state shows whether it has arrived. */
export class LoneWorkerService {
  async checkIn() {
    await fetchApi(buildEndpoint(ApiEndpoints.VIGILANCE_CHECKIN), post()).catch(() => undefined);
  }
}
