/*
 * Examines a connection step by step: the facts about the network, the lookup of the server's
 * address, then a request for its version file. Each step writes to the log it is given. The
 * request is made only if the device is connected and the address was found. When the request ends
 * without any HTTP status, a native test of the same URL looks for the cause. Except for a version
 * text, the outcome is undefined.
 */
import { testConnection } from '../../platform/certificate';
import { CrashReporter } from '../../platform/crash';
import { getNetworkFacts } from '../../platform/network';
import { UtilsModule } from '../../platform/utils';
import type { DiagnosticLog } from './diagnosticLog';

/**
 * In milliseconds, as both the request and the log line about the timeout take it.
 */
const TIMEOUT = 10_000;
/**
 * Indexed by `readyState`, so the order matters: 2 gives HEADERS_RECEIVED.
 */
const STATES = ['UNSENT', 'OPENED', 'HEADERS_RECEIVED', 'LOADING', 'DONE'];

const NETWORK = 'NETWORK';
const REQUEST = 'REQUEST';

const yesNo = (value: boolean) => (value ? 'YES' : 'NO');

const report = (error: unknown) => {
  // The cause goes into the breadcrumb, because the error reported next has a fixed message.
  CrashReporter.breadcrumb('Connection error', { error });
  CrashReporter.report(new Error('Server connection test failure'));
};

/** Tells why no answer came: whether the encryption stood, and whether a client certificate was sent. */
const logNativeConnectionTest = async (url: string, log: DiagnosticLog) => {
  const result = await testConnection(url);
  log.i(REQUEST, `Client certificate available: ${yesNo(result.mtlsAvailable)}`);
  log.i(REQUEST, `Client certificate sent: ${yesNo(result.mtlsUsed)}`);
  if (result.tlsVersion) log.i(REQUEST, `TLS: ${result.tlsVersion} ${result.cipherSuite}`);
  if (result.success) return log.i(REQUEST, `Native request status: ${result.statusCode}`);
  // The reason is logged twice: this line appears on the page, while the error entry after it is
  // left to the copied log.
  log.i(REQUEST, `${result.errorCode}: ${result.error}`);
  log.e(REQUEST, result.error);
  report(result.error);
};

/** The text of the server's version file; nothing when there is none. */
const getServerVersion = (address: string, log: DiagnosticLog) =>
  new Promise<string | undefined>((resolve) => {
    const url = `https://${address}/version.txt`;
    const request = new XMLHttpRequest();

    const finish = async () => {
      const { status, responseText } = request;
      if (status === 200) {
        log.i(REQUEST, 'Request state: DONE');
        log.i(REQUEST, 'Request status: 200');
        return responseText;
      }
      log.i(REQUEST, 'Request state: FAILED');
      // Status 0 means that no HTTP answer arrived. Any other status, such as 404, did come from a
      // server, so the native test is skipped.
      if (status !== 0) {
        log.i(REQUEST, `Request status: ${status}`);
        log.i(REQUEST, 'Unsupported server');
        return undefined;
      }
      // Catching here keeps the promise from rejecting: a failed diagnosis still ends as a missing
      // version.
      await logNativeConnectionTest(url, log).catch((error) => {
        log.e(REQUEST, 'Unable to retrieve error.');
        report(error);
      });
      return undefined;
    };

    // Must be set before `open`, which itself moves the request to state 1 and so logs the method.
    request.onreadystatechange = () => {
      const { readyState } = request;
      // State 4 is reached after success, failure and timeout alike, so this is the one place that
      // settles the promise. It waits for `finish`, including the native test.
      if (readyState === 4) return resolve(finish());
      if (readyState === 1) log.i(REQUEST, 'Request method: GET');
      log.i(REQUEST, `Request state: ${STATES[readyState]}`);
    };
    // Adds a log line and nothing more; the timeout is settled through state 4.
    request.ontimeout = () => log.i(REQUEST, `Request timeout exceeded: ${TIMEOUT}ms`);
    request.open('GET', url);
    request.timeout = TIMEOUT;
    request.send();
  });

/** Looks at the network, the server's name and its answer in turn, and logs what it finds. Completes with the server's version. */
export const testServer = async (address: string, log: DiagnosticLog) => {
  const { connected, type, internetReachable, ipAddress, subnet } = await getNetworkFacts();
  log.i(NETWORK, `Network Connected: ${yesNo(connected)}`);
  log.i(NETWORK, `Connection type: ${type.toUpperCase()}`);
  log.i(NETWORK, `Internet reachable: ${yesNo(internetReachable)}`);
  log.i(NETWORK, `IP Address: ${ipAddress}`);
  log.i(NETWORK, `Subnet: ${subnet}`);

  const serverIP = await new Promise<string>((resolve) => UtilsModule.getServerAddress(address, resolve));
  // An empty address is logged as unresolved and also prevents the request below.
  log.i(NETWORK, `Server IP Address: ${serverIP || 'Unresolved'}`);
  return connected && serverIP ? getServerVersion(address, log) : undefined;
};
