import { flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { isRefusal, type RequestError } from '../../net/request';
import { FileError } from '../../platform/files';

const FILE_TEXTS = { full: 'common:err:deviceFull', missing: 'common:err:fileGone' };

/** Why a file has not come through, in words. */
export const failureText = (error: unknown): string => {
  if (error instanceof FileError) return i18n.t(FILE_TEXTS[error.reason]);
  const { status, reason } = error as RequestError;
  if (reason && reason !== 'network') return reason;
  if (isRefusal(error)) return i18n.t('common:err:serverRefused', { status });
  return i18n.t('common:err:checkConnection');
};

export const flashUploadFailure = (name = '', reason = '') => {
  const words = { action: i18n.t('common:actions:upload'), type: i18n.t('common:nouns:file'), filename: name };
  flashRefusal(i18n.t('common:err:fileSystemFailure', words), reason);
};
