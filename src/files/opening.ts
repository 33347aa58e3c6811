import { flashMessage } from '../core/flashMessage';
import { BOOKMARK, QM_WEBCAM } from '../data/files/objectTypes';
import type { ObjectRecord } from '../data/files/types';
import { openUri } from '../data/links/open';
import { failureText } from '../data/transfers/failure';
import { openObject } from '../data/transfers/objectFiles';
import { i18n } from '../i18n';

const followLink = async (address?: string | null) => {
  if (!address) flashMessage(i18n.t('common:err:sorrySomethingWrong'));
  else if (!(await openUri(address))) flashMessage(i18n.t('common:msg:unsupportedAction'));
};

/** Hands what the app has no window for to the system: addresses, and files of any other kind. */
export const openOutside = async (object: ObjectRecord) => {
  if (object.type === BOOKMARK) return followLink(object.bookmark_url);
  if (object.type === QM_WEBCAM) return followLink(object.uri);
  try {
    await openObject({ object });
  } catch (error) {
    flashMessage(failureText(error));
  }
};
