import { useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { themes } from '../core/themes';
import { currentServer } from '../data/account/currentServer';
import type { PageGlobals } from '../data/drawings/pageContract';
import { buildProxyOrigin } from '../net/servers';
import { WebPage, type WebPageHandle } from '../platform/webPage';
import { state } from '../store/access';
import { pageDocument, startScript, type PageName } from './pages';

type Properties = {
  ref: Ref<WebPageHandle>;
  name: PageName;
  /** What it is told before it starts. */
  globals: () => PageGlobals;
  onLoad?: () => void;
  onMessage: (text: string) => void;
};

const TITLES = { map: 'common:tooltips:map', whiteboard: 'common:nouns:whiteboard' };

/** The page of a map or an image. Another text would load it anew, so each screen makes it once. */
export const SurfacePage = ({ ref, name, globals, ...events }: Properties) => {
  const { t } = useTranslation();
  const [page] = useState(() => ({ html: pageDocument(name), startScript: startScript(globals()) }));
  const [address] = useState(() => buildProxyOrigin(currentServer(state())?.address ?? ''));
  return (
    <WebPage
      ref={ref}
      title={t(TITLES[name])}
      {...page}
      address={address}
      background={themes.dark.bg_color}
      mixesContent={name === 'map'}
      {...events}
    />
  );
};
