import { i18n } from '../i18n';

/** Why a roster was not saved: the server's own words, where it has any. */
export const rosterFailure = (error: unknown) =>
  (error as { reason?: string }).reason || i18n.t('common:err:updateFail', { name: i18n.t('common:labels:roster') });
