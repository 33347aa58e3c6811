import { openUrl } from '../../platform/urls';
import { deepLinks } from './service';

// Browsers read "java", a tab and "script:" as "javascript:".
const runsText = (url: string) => /^(javascript|data|vbscript):/i.test(url.replace(/[\s\p{Cc}\p{Cf}]/gu, ''));

/** The one way to open a link, wherever it comes from: our own in the app, others in the system. Tells whether it opened. */
export const openUri = async (url: string) => {
  if (runsText(url)) return false;
  if (deepLinks.validate(url)) {
    void deepLinks.parse(url);
    return true;
  }
  return openUrl(url).then(
    () => true,
    () => false,
  );
};
