import { openUrl } from '../../platform/urls';
import { deepLinks } from './service';

// Some run what they say, the others put an empty page in the place of the app. Browsers read "java", a tab and "script:" as "javascript:".
const isHarmful = (url: string) => /^(javascript|data|vbscript|about|blob|wss?):/i.test(url.replace(/[\s\p{Cc}\p{Cf}]/gu, ''));

/** The one way to open a link, wherever it comes from: our own in the app, others in the system. Tells whether it opened. */
export const openUri = async (url: string, mayAddServer = true) => {
  if (isHarmful(url)) return false;
  if (deepLinks.validate(url)) return deepLinks.parse(url, mayAddServer);
  return openUrl(url).then(
    () => true,
    () => false,
  );
};
