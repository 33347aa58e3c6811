/*
 * Copies a text, then confirms it with a message.
 */
import { flashMessage } from '../core/flashMessage';
import { i18n } from '../i18n';
import { copyText } from '../platform/clipboard';

export const copyToClipboard = async (text: string) => {
  // Awaited so that a failed copy is not confirmed.
  await copyText(text);
  flashMessage(i18n.t('common:actions:copied'));
};
