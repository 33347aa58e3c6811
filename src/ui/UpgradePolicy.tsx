/*
 * Turns the upgrade policy in the store into two pieces of interface: a warning text and a banner
 * with buttons. Both components read the same slice, where the state chooses the wording and the
 * policy supplies versions, date and download address. For states that they do not handle they
 * render nothing. Dismissing goes back to the store as an action, while downloading leaves through
 * `openUri`.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { QM_GRAYSCALE_2, QM_GREEN, QM_WHITE } from '../core/colors';
import { formatNumbers, readDate } from '../core/dates';
import { flashMessage } from '../core/flashMessage';
import { useCurrentServer } from '../data/account/currentServer';
import { UpgradePolicyActions, UpgradePolicyState } from '../data/account/upgradePolicy';
import { openUri } from '../data/links/open';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { WarningBox } from './WarningBox';
import { font, textBaseSize, touchTarget } from './styles';

const { BAD_CLIENT_ID, DEPRECATED, DEPRECATING, OVERADVANCED } = UpgradePolicyState;

/** Why this version of the app may not sign in. */
export const UpgradeNotification = () => {
  const { t } = useTranslation();
  const { state, policy } = useSelect(({ upgradePolicy }) => upgradePolicy);
  // Undefined while there is no current server; the text for BAD_CLIENT_ID is the one place that
  // uses it.
  const hostname = useCurrentServer()?.address;

  if (state === BAD_CLIENT_ID) return <WarningBox text={t('mobile:upgradePolicy:error:badClientId', { hostname })} />;
  if (state === DEPRECATED) return <WarningBox text={t('mobile:upgradePolicy:error:depcreatedVersion', { version: policy.minVersion })} />;
  if (state === OVERADVANCED) {
    return <WarningBox text={t('mobile:upgradePolicy:error:overadvancedVersion', { version: policy.maxVersion })} />;
  }
  // DEPRECATING ends here as well: it gets the banner below, but no warning.
  return null;
};

/** Offers the version that the server wants, or tells whom to ask for it. */
export const UpgradePolicyAlert = () => {
  const { t } = useTranslation();
  const { state, policy } = useSelect(({ upgradePolicy }) => upgradePolicy);
  const { downloadURL } = policy;
  // Separates moving on from an outdated version from installing a different one. BAD_CLIENT_ID
  // and OVERADVANCED get the install header and the download label, and no text about an update.
  const isUpdate = state === DEPRECATED || state === DEPRECATING;
  // Has to stay below the hooks, which must run in the same order on every render.
  if (!isUpdate && state !== BAD_CLIENT_ID && state !== OVERADVANCED) return null;

  // An empty result selects the wording without a date in the next line.
  const date = formatNumbers(readDate(policy.effectiveDate));
  const updateText = date ? t('mobile:upgradePolicy:updateBody', { date }) : t('mobile:upgradePolicy:updateRequiredBody');
  // The button that calls this is rendered only when there is a `downloadURL`, and the non-null
  // assertion relies on that.
  const download = async () => {
    if (!(await openUri(downloadURL!))) flashMessage(t('common:err:sorrySomethingWrong'));
  };

  // Just DEPRECATING offers a button to dismiss; in the other three states the banner stays until
  // the state changes. Without a `downloadURL` the advice to contact the administrator takes the
  // place of the download button.
  return (
    <View style={styles.banner}>
      <Text role="heading" style={[styles.text, styles.header]}>
        {t(isUpdate ? 'mobile:upgradePolicy:updateHeader' : 'mobile:upgradePolicy:installHeader')}
      </Text>
      {isUpdate && <Text style={styles.text}>{updateText}</Text>}
      {!downloadURL && <Text style={styles.text}>{t('mobile:upgradePolicy:contactAdmin')}</Text>}
      <View style={styles.buttons}>
        {state === DEPRECATING && (
          <TouchableOpacity role="button" onPress={() => dispatch(UpgradePolicyActions.dismiss())} style={styles.button}>
            <Text style={[styles.text, styles.dismiss]}>{t('mobile:upgradePolicy:alertCancel')}</Text>
          </TouchableOpacity>
        )}
        {downloadURL && (
          <TouchableOpacity role="button" onPress={download} style={[styles.button, styles.action]}>
            <Text style={[styles.text, styles.actionText]}>
              {t(isUpdate ? 'mobile:upgradePolicy:update' : 'mobile:upgradePolicy:download')}
            </Text>
          </TouchableOpacity>
        )}
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  banner: { gap: 8, padding: 16, borderRadius: 14, backgroundColor: QM_GRAYSCALE_2 },
  text: { color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
  header: { color: QM_GREEN, ...font.BOLD },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 8 },
  button: { ...touchTarget, paddingHorizontal: 16 },
  dismiss: { color: QM_GREEN, ...font.BOLD },
  action: { borderRadius: 10, backgroundColor: QM_GREEN },
  actionText: { color: QM_GRAYSCALE_2, ...font.BOLD },
});
