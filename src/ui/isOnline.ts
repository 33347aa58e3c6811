import { flashMessage } from '../core/flashMessage';
import { hasConnection } from '../data/account/slices';
import { i18n } from '../i18n';
import { state } from '../store/access';

/** Some work makes sense only at once. Tells whether it can be done now, and says so when it cannot. */
export const isOnline = () => {
  if (hasConnection(state())) return true;
  flashMessage(i18n.t('common:msg:forbiddenWhileOffline'));
  return false;
};
