/*
 * Shows a failed log-in as a warning box with a short text and, when unfolded, technical detail
 * that a long press copies. Text and detail are both worked out from the exception at each render;
 * only whether the detail is open is kept as state.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { QM_GRAYSCALE_5 } from '../core/colors';
import { ApiEndpoints } from '../net/endpoints';
import { LoginException } from '../session/loginErrors';
import { NO_USABLE_REPLY } from '../session/sessionApi';
import { copyToClipboard } from '../ui/copyToClipboard';
import { Touch } from '../ui/Touch';
import { WarningBox, warningText } from '../ui/WarningBox';
import { font, touchTarget } from '../ui/styles';

/** How the phone's own services say that they have not started. */
const SERVICE_START = 'Start service exception';

const Link = ({ text, onPress }: { text: string; onPress: () => void }) => (
  <Touch onPress={onPress} style={styles.link}>
    <Text style={[warningText, styles.linkText]}>{text}</Text>
  </Touch>
);

/** Puts a failed log-in into words; shows nothing for what is no `LoginException`. */
export const LoginError = ({ error }: { error: unknown }) => {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // The hooks stand above this return because React needs the same ones in every render. So `open`
  // also survives a time without an error, as long as the component stays mounted.
  if (!(error instanceof LoginException)) return null;

  const { code, message, stack } = error;
  // A request that reached nobody only names the address: that is for those who look into it.
  const isAddress = message.endsWith(ApiEndpoints.LOG_IN);
  // A stack wins over the message. Without one, only an address goes here, because any other
  // message already stands in the box; the detail is then empty.
  const detail = stack || (isAddress ? message : '');
  const words = () => {
    // The code is checked first, so this case gets its own words whatever the message says.
    if (code === SERVICE_START) return t('login:error:serviceStart');
    return isAddress ? NO_USABLE_REPLY : message;
  };
  // An empty detail leaves the clipboard as it is.
  const copy = () => detail && copyToClipboard(detail);
  // Serves the links above and below the detail, so a long stack can be folded up from either end.
  const toggle = () => setOpen(!open);

  return (
    <WarningBox text={words()}>
      <Link text={t(open ? 'login:error:less' : 'login:error:more')} onPress={toggle} />
      {open && (
        <>
          <Touch aria-label={t('common:actions:copy')} onLongPress={copy} style={styles.detail}>
            <Text style={[warningText, styles.detailText]}>{detail}</Text>
          </Touch>
          <Link text={t('login:error:less')} onPress={toggle} />
        </>
      )}
    </WarningBox>
  );
};

const styles = StyleSheet.create({
  link: { ...touchTarget, alignSelf: 'flex-end', marginBottom: -10 },
  linkText: { ...font.BOLD, textDecorationLine: 'underline' },
  detail: { minHeight: 44, marginTop: 10, padding: 10, borderRadius: 6, backgroundColor: QM_GRAYSCALE_5 },
  detailText: { fontSize: 13 },
});
