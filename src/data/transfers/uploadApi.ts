import { ApiEndpoints } from '../../net/endpoints';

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
