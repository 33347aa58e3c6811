import { ServiceRegistry } from '../data/services';
import { ApiEndpoints } from '../net/endpoints';
import { buildEndpoint } from '../net/servers';
import { TokenRefresher, TokenState } from './tokenRefresher';

/** Where resumable uploads go, and what they show to be let in. */
export interface UploadApi {
  getEntryPoint(): string;
  getAuthToken(): string | null;
  getResumableEndPoint(): string;
  getStatusEndPoint(): string;
}

const resolve = (path: string, entryPoint: string) => new URL(path, entryPoint).href;

/** Uploads to the server itself, which knows the session by its cookie. */
export class DirectApi implements UploadApi {
  constructor(private readonly entryPoint: string) {}

  getEntryPoint = () => this.entryPoint;
  getAuthToken = () => null;
  getResumableEndPoint = () => resolve(ApiEndpoints.OBJECT_UPLOAD_RESUMABLE, this.entryPoint);
  getStatusEndPoint = this.getResumableEndPoint;
}

/** Uploads to a proxy, which wants a token. */
export class ProxyApi implements UploadApi {
  constructor(
    private readonly entryPoint: string,
    private readonly tokens: { getAuthToken: () => string },
  ) {}

  getEntryPoint = () => this.entryPoint;
  getAuthToken = () => this.tokens.getAuthToken();
  getResumableEndPoint = () => resolve(ApiEndpoints.OBJECT_UPLOAD_PROXY_RESUMABLE, this.entryPoint);
  getStatusEndPoint = () => resolve(ApiEndpoints.OBJECT_UPLOAD_PROXY_STATUS, this.entryPoint);
}

const TIME_GUARD = 60_000;

/** Keeps the proxy's token good for as long as the session lasts. */
export class UploadTokenHolder {
  private refresher?: TokenRefresher;

  constructor(
    private token: string,
    private readonly refreshToken: string,
  ) {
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

/** For the log-out. */
export const endUploadTokens = () => {
  holder?.terminate();
  holder = undefined;
};

/** Without an entry point uploads go to the server itself; an empty one means a proxy at the server's own address. */
export const configureUploadService = (uploadEndpoint: string | undefined, authToken: string, refreshToken: string) => {
  endUploadTokens();
  const own = buildEndpoint(ApiEndpoints.OBJECT_ENTRYPOINT);
  if (uploadEndpoint === undefined) return ServiceRegistry.Upload.setApi(new DirectApi(own));
  holder = new UploadTokenHolder(authToken, refreshToken);
  ServiceRegistry.Upload.setApi(new ProxyApi(uploadEndpoint || own, holder));
};
