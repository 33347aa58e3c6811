/*
 * Gathers who made and changed a file, and when, and shows it in a data modal; people are looked
 * up in the store at that moment.
 */
import { formatStamp, readDate } from '../core/dates';
import { bareJid } from '../core/jid';
import { nounOf } from '../data/files/objectTypes';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { dispatch, state } from '../store/access';
import type { Row } from './folder';

const { t } = i18n;

const timeOf = (time?: string | null) => (time ? formatStamp(readDate(time)) : '');

const nameOf = (jid?: string | null) => {
  if (!jid) return '';
  const user = state().users[bareJid(jid)];
  // A jid that is not among the known users is shown as deactivated, while a missing jid leaves
  // the value empty.
  if (!user) return t('common:contextMenus:userDeactivated');
  const { username = '', alias } = user;
  return alias ? t('common:labels:usernameAndAlias', { username, alias }) : username;
};

/** Who has made and changed a file, and when. */
export const showProperties = ({ name, created, creator, modified, modified_by, type }: Row) => {
  // The keys also name the labels: modifiedBy becomes common:labels:modifiedBy. Their order is
  // that of the rows shown.
  const rows = {
    name,
    created: timeOf(created),
    creator: nameOf(creator),
    modified: timeOf(modified),
    modifiedBy: nameOf(modified_by),
    type: type && t(nounOf(type)),
  };
  const data = Object.entries(rows).map(([key, value]) => ({ label: t(`common:labels:${key}`), value }));
  dispatch(showModal({ type: 'data', label: t('common:labels:properties'), data }));
  return false;
};
