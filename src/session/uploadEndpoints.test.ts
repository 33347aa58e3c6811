/*
 * Checks which addresses and which token the upload service gets for the proxy that a log-in
 * names. Each row sets up a server, configures the service and inspects the API object that was
 * handed over. In the first row uploads and status share one path, without a token.
 */
import { ServiceRegistry } from '../data/services';
import { ServerRegistry } from '../net/servers';
import type { UploadApi } from '../data/transfers/uploadApi';
import { configureUploadService } from './uploadEndpoints';

test.each([
  [undefined, 'https://quelm.test/api/objects/', 'upload_resumable/', 'upload_resumable/', null],
  ['', 'https://quelm.test/api/objects/', 'upload_resumable_v2/', 'upload_status/', 'token'],
  ['https://proxy.test/in/', 'https://proxy.test/in/', 'upload_resumable_v2/', 'upload_status/', 'token'],
])('a log-in that names the upload proxy %j sends files to %s%s', (proxy, entryPoint, uploads, status, token) => {
  ServerRegistry.setServers({ 1: { name: 'Test', address: 'quelm.test' } });
  ServerRegistry.setServer('1');
  const setApi = jest.spyOn(ServiceRegistry.Upload, 'setApi');
  configureUploadService(proxy, 'token', 'refresh');
  // Spying again on the same method gives back the same mock, so calls of earlier rows may still
  // be listed; the last one belongs to this row.
  const api = setApi.mock.lastCall![0] as UploadApi;
  expect(api.getEntryPoint()).toBe(entryPoint);
  expect(api.getResumableEndPoint()).toBe(entryPoint + uploads);
  expect(api.getStatusEndPoint()).toBe(entryPoint + status);
  expect(api.getAuthToken()).toBe(token);
});
