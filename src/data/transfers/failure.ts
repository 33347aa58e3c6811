import { i18n } from '../../i18n';
import type { RequestError } from '../../net/request';
import { FileError } from '../../platform/files';

const FILE_TEXTS = { full: 'common:err:deviceFull', missing: 'common:err:fileGone' };

/** Why a file has not come through, in words. */
export const failureText = (error: unknown): string => {
  if (error instanceof FileError) return i18n.t(FILE_TEXTS[error.reason]);
  const { status, reason } = error as RequestError;
  if (reason && reason !== 'network') return reason;
  if (status && status < 500) return i18n.t('common:err:serverRefused', { status });
  return i18n.t('common:err:checkConnection');
};
