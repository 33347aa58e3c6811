import { flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { isRefusal, RequestError } from '../../net/request';
import { FileError } from '../../platform/files';
import type { Thunk } from '../../store/access';
import { notice } from '../view/notice';

const FILE_TEXTS = { full: 'common:err:deviceFull', missing: 'common:err:fileGone' };

/** Why a file has not come through, in words. */
export const failureText = (error: unknown): string => {
  if (error instanceof FileError) return i18n.t(FILE_TEXTS[error.reason]);
  if (!(error instanceof RequestError)) return i18n.t('common:err:sorrySomethingWrong');
  const { status, reason } = error;
  if (reason && reason !== 'network') return reason;
  return i18n.t(isRefusal(error) ? 'common:err:serverRefused' : 'common:err:checkConnection', { status });
};

/** Tells whether it has been done, and the person why not. */
export const attempt =
  (work: () => Promise<unknown>, failure?: string): Thunk<Promise<boolean>> =>
  async (dispatch) => {
    try {
      await work();
      return true;
    } catch (error) {
      dispatch(notice(failure ?? failureText(error)));
      return false;
    }
  };

export const flashUploadFailure = (name = '', reason = '') => {
  const words = { action: i18n.t('common:actions:upload'), type: i18n.t('common:nouns:file'), filename: name };
  flashRefusal(i18n.t('common:err:fileSystemFailure', words), reason);
};
