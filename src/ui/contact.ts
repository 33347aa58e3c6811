import { flashMessage } from '../core/flashMessage';
import { openUri } from '../data/links/open';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { i18n } from '../i18n';
import { dispatch } from '../store/access';

const openApp = async (uri: string) => {
  if (!(await openUri(uri))) flashMessage(i18n.t('common:err:sorrySomethingWrong'));
};

export const writeTo = (jid: string) => void dispatch(setRoute(routeTo(ROUTES.chat, [], { recipient: jid })));

// A number is dialled as it is stored: the form in which it is read has lost its country.
export const call = (mobile: string) => openApp(`tel:${mobile}`);
export const sendSms = (mobile: string) => openApp(`sms:${mobile}`);
export const sendMail = (address: string) => openApp(`mailto:${address.split('@').map(encodeURIComponent).join('@')}?subject=Quelm`);
