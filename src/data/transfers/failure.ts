import { flashMessage, flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { isRefusal, RequestError } from '../../net/request';
import { CrashReporter } from '../../platform/crash';
import { FileError } from '../../platform/files';
import type { Thunk } from '../../store/access';
import { notice } from '../view/notice';
import { slowWork } from '../view/slowWork';

const FILE_TEXTS = { full: 'common:err:deviceFull', missing: 'common:err:fileGone' };

/** Why a file has not come through, in words. */
export const failureText = (error: unknown): string => {
  if (error instanceof FileError) return i18n.t(FILE_TEXTS[error.reason]);
  if (!(error instanceof RequestError)) return i18n.t('common:err:sorrySomethingWrong');
  const { status, reason } = error;
  if (reason && reason !== 'network') return reason;
  if (status === 200) return i18n.t('common:err:sorrySomethingWrong');
  return i18n.t(isRefusal(error) ? 'common:err:serverRefused' : 'common:err:checkConnection', { status });
};

/** What fails on the device itself tells why in words of its own; that it is full, everybody has to understand. */
export const deviceFailureText = (error: unknown) => (error instanceof FileError ? failureText(error) : (error as Error).message);

/** This device could not note down what somebody has written or chosen. */
export const tellUnkept = (error: unknown) => {
  CrashReporter.report(error);
  if (error instanceof FileError) flashMessage(failureText(error));
};

/** What the server says of its refusal, if it says anything. */
export const refusalText = ({ reason }: { reason?: string } = {}) => reason || i18n.t('common:err:sorrySomethingWrong');

/** For answers that are records: one that tells of no success fails as any other request does. */
export const succeeded = async (answer: Promise<{ success?: boolean; reason?: string } | undefined>) => {
  const reply = await answer;
  if (reply?.success) return;
  throw new RequestError('No success', { reason: reply && refusalText(reply) });
};

/**
 * Tells whether it has been done, and the person why not: in the given words, or by asking once more for what was typed, so that
 * nobody types it twice.
 */
export const attempt =
  (work: () => Promise<unknown>, failure?: string | ((reason: string) => unknown)): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    try {
      await slowWork.follow(work);
      return true;
    } catch (error) {
      if (!(error instanceof RequestError || error instanceof FileError)) CrashReporter.report(error);
      const asksAgain = typeof failure === 'function';
      // Another question that has come up meanwhile stays.
      if (asksAgain && !getState().modalMetadata) failure(failureText(error));
      else dispatch(notice(asksAgain || !failure ? failureText(error) : failure));
      return false;
    }
  };

export const flashUploadFailure = (name = '', reason = '') => {
  const words = { action: i18n.t('common:actions:upload'), type: i18n.t('common:nouns:file'), filename: name };
  flashRefusal(i18n.t('common:err:fileSystemFailure', words), reason);
};
