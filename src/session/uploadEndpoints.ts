import { ServiceRegistry } from '../data/services';
import { DirectApi, ProxyApi } from '../data/transfers/uploadApi';
import { ApiEndpoints } from '../net/endpoints';
import { buildEndpoint } from '../net/servers';
import { TokenRefresher, TokenState } from './tokenRefresher';

const TIME_GUARD = 60_000;

/** Keeps the proxy's token good for as long as the session lasts. */
export class UploadTokenHolder {
  private refresher?: TokenRefresher;

  constructor(
    private token: string,
    private refreshToken: string,
  ) {
    this.keepFresh();
  }

  /** The pair of a new log-in: the old one has ended with its own, and uploads that are under way need this one too. */
  replace(token: string, refreshToken: string) {
    this.terminate();
    Object.assign(this, { token, refreshToken });
    this.keepFresh();
  }

  getAuthToken() {
    // The network was away when the token had to be renewed; this request may fail, the next one gets a good token.
    if (this.refresher?.state === TokenState.Error) this.keepFresh();
    return this.token;
  }

  terminate() {
    this.refresher?.terminate();
    this.refresher = undefined;
  }

  private keepFresh() {
    try {
      this.refresher = new TokenRefresher(this.token, this.refreshToken, TIME_GUARD);
      this.refresher.addListener('renewed', ({ token }) => (this.token = token));
    } catch {
      // A token that cannot be read is used as it is.
      this.refresher = undefined;
    }
  }
}

let holder: UploadTokenHolder | undefined;
/** Where files go, and in which way. */
let target: string | undefined;

/** For the log-out. */
export const endUploadTokens = () => {
  holder?.terminate();
  holder = target = undefined;
};

/**
 * Follows what each log-in says. Without an entry point uploads go to the server itself; an empty one means a proxy at the server's own
 * address.
 */
export const configureUploadService = (uploadEndpoint: string | undefined, authToken: string, refreshToken: string) => {
  const entryPoint = uploadEndpoint || buildEndpoint(ApiEndpoints.OBJECT_ENTRYPOINT);
  const isDirect = uploadEndpoint === undefined;
  const next = `${isDirect} ${entryPoint}`;
  if (target === next) return holder?.replace(authToken, refreshToken);
  // The service has moved: with the next connect, what is under way begins again there.
  if (target) ServiceRegistry.Upload.terminate();
  endUploadTokens();
  target = next;
  if (isDirect) return ServiceRegistry.Upload.setApi(new DirectApi(entryPoint));
  holder = new UploadTokenHolder(authToken, refreshToken);
  ServiceRegistry.Upload.setApi(new ProxyApi(entryPoint, holder));
};
