import { build } from './build';
import { settle } from './settle';

export interface CertificateStatus {
  hasCertificate?: boolean;
  isValid?: boolean;
  expiringSoon?: boolean;
  daysUntilExpiry?: number;
  managedAlias?: string;
  alias?: string;
  subject?: string;
  issuer?: string;
  notAfter?: string;
  fingerprint?: string;
}

// The app cannot reach client certificates yet. While developing, a JSON list of statuses under this key of a
// browser's storage stands in for them; choosing a certificate moves on to the next one.
const samples: CertificateStatus[] =
  build.releaseStage === 'development' ? JSON.parse(globalThis.localStorage?.getItem('certificateSamples') ?? '[]') : [];
let chosen = 0;

/** Whether the user may choose a certificate on this device. */
export const MTLS_CERT_SELECTION = samples.length > 0;

export const getMTLSStatus = async (): Promise<CertificateStatus> => samples[chosen] ?? {};

export const selectCertificate = async (): Promise<boolean> => {
  if (chosen + 1 >= samples.length) return false;
  chosen++;
  return true;
};

interface ConnectionTestResult {
  mtlsAvailable: boolean;
  mtlsUsed: boolean;
  tlsVersion: string;
  cipherSuite: string;
  success: boolean;
  statusCode: number;
  errorCode: string;
  error: string;
}

/** One request; how it was encrypted stays the system's secret. */
export const testConnection = async (url: string): Promise<ConnectionTestResult> => {
  const unknown = { mtlsAvailable: false, mtlsUsed: false, tlsVersion: '', cipherSuite: '' };
  try {
    const { status } = await settle(fetch(url, { cache: 'no-store' }), 10_000);
    return { ...unknown, success: true, statusCode: status, errorCode: '', error: '' };
  } catch (error) {
    const { name, message } = error as Error;
    return { ...unknown, success: false, statusCode: 0, errorCode: name, error: message };
  }
};
