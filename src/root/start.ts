import { setAppVersion, setOSVer, setPlatform } from '../data/account/actions';
import { ROUTES } from '../data/view/route';
import { setNavBarInfo } from '../data/view/slices';
import { i18n, runsFromRight, setLanguageSource } from '../i18n';
import { neededBySession } from '../session/load';
import { fetchOverlays } from '../ui/screens';
import { ServerRegistry } from '../net/servers';
import { BackKey } from '../platform/backKey';
import { CrashReporter } from '../platform/crash';
import { isRightToLeft, setRightToLeft } from '../platform/direction';
import { nameLanguage } from '../platform/locale';
import { ImmersiveModule } from '../platform/immersive';
import { UtilsModule } from '../platform/utils';
import { bindStore, dispatch, state } from '../store/access';
import { AppStore } from './store';

const REPORTED_STAGES = new Set(['production', 'staging', 'testflight']);

const readFacts = (text: string) => {
  if (!text) return;
  const { osVer, platform, appVersionName } = JSON.parse(text);
  if (osVer) dispatch(setOSVer(osVer));
  if (platform) dispatch(setPlatform(platform));
  if (appVersionName) dispatch(setAppVersion(appVersionName));
};

/** The interface runs the way that its texts do, also when the phone's language brings them. */
const followTexts = async () => {
  const fromRight = runsFromRight(i18n.language);
  if (fromRight === isRightToLeft()) return;
  await setRightToLeft(fromRight);
  await UtilsModule.recreateUI();
};

/** What runs once, before the first screen. */
export const start = () => {
  bindStore(AppStore);
  // The language that is shown: English where there is no catalogue.
  i18n.on('languageChanged', () => nameLanguage(i18n.resolvedLanguage ?? 'en'));
  neededBySession(fetchOverlays);
  setLanguageSource(ServerRegistry.getLanguage).then(followTexts).catch(CrashReporter.report);
  if (!UtilsModule.getConstants().DISABLE_CRASH_REPORTS) {
    CrashReporter.start({
      onError: ({ releaseStage }) => REPORTED_STAGES.has(releaseStage) && state().settings.bugsnag_enabled !== false,
    });
  }
  const keepNavBarInfo = (info: object) => void dispatch(setNavBarInfo(info as Record<string, unknown>));
  ImmersiveModule.addListener('systemUiVisibilityChange', keepNavBarInfo);
  void ImmersiveModule.initialize();
  ImmersiveModule.getNavBarState(keepNavBarInfo);
  UtilsModule.getApplicationInfo(readFacts);
  // The app's last resort: only the log-in screen may be left with the back key, and screens are asked first.
  BackKey.add(() => state().route !== ROUTES.login);
};
