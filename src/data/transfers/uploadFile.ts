import { sameLogin } from '../../core/loginNumber';
import { noop } from '../../core/utils';
import { ApiEndpoints } from '../../net/endpoints';
import { RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { Files } from '../../platform/files';

type UploadReply = {
  status?: number;
  success: boolean;
  data?: { url?: string };
  reason?: string;
  cancelled?: true;
};
export type PendingUpload = Promise<UploadReply> & { abort: () => Promise<void> };

/** A file can take as long as it takes, but a link on which nothing moves for so long is dead. */
const PATIENCE = 60_000;

const read = (text: string) => {
  try {
    return JSON.parse(text);
  } catch {
    return {};
  }
};

const readReply = ({ status, responseText }: XMLHttpRequest): UploadReply => {
  if (status === 200) return { status, ...read(responseText) };
  if (status >= 400 && status < 500) return { status, success: false, reason: read(responseText).reason };
  throw new RequestError('server unavailable', { status, reason: 'network' });
};

/** The server stores it with this ending. A picture that has been turned or cut is a JPEG, whatever people call it. */
export const sentName = ({ name, type }: { name: string; type: string }) =>
  type === 'image/jpeg' && !/\.jpe?g$/i.test(name) ? `${name}.jpg` : name;

/** Sends a file in one request. A refusal is an answer too; without an answer it fails. */
export const uploadFile = ({ uri, name, type }: { uri: string; name: string; type: string }): PendingUpload => {
  const request = new XMLHttpRequest();
  let isCancelled = false;
  const isSameLogin = sameLogin();

  const send = async () => {
    const form = new FormData();
    form.append('title', name);
    form.append('file', await Files.toFormPart(uri, sentName({ name, type }), type));
    form.append('ttl', '256');
    if (isCancelled) return;
    // A large file takes a while to read, and would go out in the name of whoever has signed in meanwhile.
    if (!isSameLogin()) throw new RequestError('The log-in is over');
    let timer: ReturnType<typeof setTimeout>;
    const watch = () => {
      clearTimeout(timer);
      timer = setTimeout(() => request.abort(), PATIENCE);
    };
    await new Promise<void>((resolve, reject) => {
      request.open('POST', buildEndpoint(ApiEndpoints.OBJECT_UPLOAD));
      request.withCredentials = true;
      request.setRequestHeader('Accept', 'application/json');
      request.upload.onprogress = watch;
      request.onload = () => resolve();
      request.onerror = request.onabort = () => reject(new RequestError('server unavailable', { reason: 'network' }));
      watch();
      request.send(form);
    }).finally(() => clearTimeout(timer));
  };

  const reply = send().then(
    () => (isCancelled ? CANCELLED : readReply(request)),
    (error) => {
      if (isCancelled) return CANCELLED;
      throw error;
    },
  );
  const abort = () => {
    isCancelled = true;
    request.abort();
    return reply.then(noop, noop);
  };
  return Object.assign(reply, { abort });
};

const CANCELLED: UploadReply = { success: false, cancelled: true };
