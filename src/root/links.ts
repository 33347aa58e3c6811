import { flashMessage } from '../core/flashMessage';
import { uuid } from '../core/utils';
import { endSession } from '../data/account/endSession';
import { addServer, setLoginCredentials, setServer, syncServers } from '../data/account/actions';
import type { DeepLinkAddress } from '../data/links/address';
import { entityDisposition, savedServerAt } from '../data/links/disposition';
import { deepLinks, type DeepLinkEvent, type EntityLink, type ServerLink } from '../data/links/service';
import { setRoute } from '../data/view/navigation';
import { isAt, ROUTES } from '../data/view/route';
import { i18n } from '../i18n';
import { Alert } from '../platform/alert';
import { isSignedIn, session } from '../session/session';
import { dispatch, state } from '../store/access';

/** Hands an address to the deep links; tells whether it is one. */
export const handleLinkingURL = (url: string) => {
  const accepted = deepLinks.validate(url);
  if (accepted) void deepLinks.parse(url);
  return accepted;
};

export const handleLinkData = (event: DeepLinkEvent) => {
  switch (event.type) {
    case 'server_add':
      return handleAddServerLink(event.payload);
    case 'entity':
      return handleEntityLink(event.payload);
    case 'unknown':
      return flashMessage(i18n.t('common:deepLink:unknown'));
    case 'empty':
      return undefined;
    default:
      return flashMessage(i18n.t('mobile:errorLoadingData'));
  }
};

const saveServer = (id: string, host: string) => {
  dispatch(addServer({ id, name: host, address: host }));
  dispatch(syncServers());
};

/** Between the log-in view and the main screen. */
const isLoggingIn = () => isAt(state().route, ROUTES.permissions) || isAt(state().route, ROUTES.loggingIn);

const logInAt = (serverId: string) => {
  // What is under way would go on behind the log-in view.
  if (isLoggingIn()) endSession();
  dispatch(setServer(serverId));
  dispatch(setRoute(ROUTES.login));
};

/** Whoever is signed in has the file already. */
const openLink = async (address: DeepLinkAddress) => {
  const { openDeepLink } = await import('../data/links/router');
  await dispatch(openDeepLink(address));
};

const handleEntityLink = ({ host, address }: EntityLink) => {
  const { servers, server } = state();
  const disposition = entityDisposition({ authenticated: isSignedIn(), servers, server }, host);
  switch (disposition.action) {
    case 'open':
      return void openLink(address);
    case 'otherServer':
      return flashMessage(i18n.t('mobile:deepLink:otherServer', { host }));
    case 'login':
      deepLinks.setPending({ host, address });
      // A log-in that is under way there opens it by itself.
      return isLoggingIn() && disposition.serverId === server ? undefined : logInAt(disposition.serverId);
    case 'offerServer':
      return offerServerForLink(host, address);
  }
};

const offerServerForLink = (host: string, address: DeepLinkAddress) => {
  const add = () => {
    if (!savedServerAt(host, state().servers)) saveServer(uuid(), host);
    // Somebody may have signed in while the question stood there.
    handleEntityLink({ host, address });
  };
  Alert.alert(i18n.t('mobile:addServer'), i18n.t('mobile:deepLink:newServerMessage', { host }), [
    { text: i18n.t('common:actions:cancel'), style: 'cancel' },
    { text: i18n.t('common:actions:add'), onPress: add },
  ]);
};

const handleAddServerLink = ({ id: givenId, host, username, password }: ServerLink) => {
  const savedId = savedServerAt(host, state().servers);
  // An id that stands for another address would replace that server, and send the next password here.
  const id = savedId ?? (givenId && !state().servers[givenId] ? givenId : uuid());
  const signedIn = isSignedIn();
  if (!signedIn && username) dispatch(setLoginCredentials(username));
  if (!savedId) saveServer(id, host);
  flashMessage(i18n.t(savedId ? 'mobile:serverUpdated' : 'mobile:serverAdded', { host }));
  // Whoever is being signed in there by the same name needs no other log-in.
  const bringsNothing = !password && (!username || username.toLowerCase() === session.username.toLowerCase());
  const goesOn = bringsNothing && isLoggingIn() && id === state().server;
  if (!signedIn && !goesOn) logInAt(id);
};
