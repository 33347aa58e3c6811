import { fetchWrapper, get } from '../../net/request';
import type { UploadApi } from './uploadApi';
import type { UploadReport } from './uploadTask';

/** The address under which a file can be published that has come in pieces. */
export const getFileTempUrl = async (url: string) => (await fetchWrapper<{ data: { url: string } }>(url, get())).body.data.url;

type ProxyState = { ticket_id: string; url: string; finished: boolean; error?: string };

/** How far an upload proxy is with these uploads; it says nothing about those that it does not know. */
export const fetchUploadStates = async (ids: string[], api: UploadApi): Promise<Record<string, UploadReport>> => {
  const query = ids.map((id) => `ticket_id=${encodeURIComponent(id)}`).join('&');
  const { headers, ...options } = get();
  const request = { ...options, headers: { ...headers, Authorization: `Bearer ${api.getAuthToken()}` } };
  const { body } = await fetchWrapper<{ uploads: ProxyState[] }>(`${api.getStatusEndPoint()}?${query}`, request);
  return Object.fromEntries(
    body.uploads.map(({ ticket_id, url, finished, error }) => [
      ticket_id,
      { uri: url, state: finished ? 'finished' : 'pending', ...(error && { error }) },
    ]),
  );
};
