import { Config, SHOWN_SERVER } from '../core/deviceConfig';
import { setServer, setServers } from '../data/account/actions';
import { setLanguage } from '../data/account/language';
import { savedServerAt } from '../data/links/disposition';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { changeLanguage, runsFromRight } from '../i18n';
import { ServerRegistry, type ServerMap } from '../net/servers';
import { CrashReporter } from '../platform/crash';
import { isRightToLeft } from '../platform/direction';
import { ServiceManager } from '../platform/service';
import { getLaunchUrl } from '../platform/urls';
import { dispatch, state } from '../store/access';
import { alsoOnDemand } from '../ui/onDemand';
import { handleLinkingURL } from './links';

const readServers = (text: string): ServerMap | undefined => {
  try {
    const saved = JSON.parse(text || '{}');
    return saved && !Array.isArray(saved) ? saved : {};
  } catch {
    return undefined;
  }
};

const restoreServers = async () => {
  const servers = readServers(await Config.get('servers'));
  const [server, shownServer, lastServer] = await Promise.all(['server', SHOWN_SERVER, 'lastServer'].map(Config.get));
  if (servers) {
    if (Object.keys(servers).length === 0) dispatch(setRoute(ROUTES.servers));
    dispatch(setServers(servers));
  }
  // With what that server says the page would end again.
  const isFatal = servers?.[server]?.address === shownServer;
  dispatch(setServer((isFatal ? savedServerAt(lastServer, servers) : server) || null));
};

/** Brings back what outlives a restart and follows the links that started the app. True when one of them is under way. */
export const startUp = async () => {
  await restoreServers();
  const language = await ServerRegistry.getLanguage();
  dispatch(setLanguage(language));
  // The interface is about to start anew, the other way round. What is followed now would be lost.
  if (runsFromRight(language) !== isRightToLeft()) return false;
  // A link answers with a notice, which is not written anew once the texts are there.
  await changeLanguage(language).catch((error) => {
    CrashReporter.report(error);
    // Until its texts come after all, English stands in.
    alsoOnDemand(() => changeLanguage(state().language));
  });
  const urls = await Promise.all([getLaunchUrl(), ServiceManager.getReferrerUrl()]);
  return urls.map((url) => !!url && handleLinkingURL(url)).includes(true);
};
