import type { TFunction } from 'i18next';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_2, QM_LIGHT_GREEN } from '../core/colors';
import { Alert } from '../platform/alert';
import { getMTLSStatus, MTLS_CERT_SELECTION, selectCertificate, type CertificateStatus } from '../platform/certificate';
import { useSelect } from '../store/hooks';
import { Spinner } from '../ui/Spinner';
import { Touch } from '../ui/Touch';
import { InputListItem } from '../ui/InputListItem';
import { ScreenHeader } from '../ui/ScreenHeader';
import { absMiddle, font, textBaseSize } from '../ui/styles';

const statusText = ({ isValid, expiringSoon, daysUntilExpiry: days }: CertificateStatus, t: TFunction) => {
  if (!isValid) return t('common:labels:invalid');
  return expiringSoon ? t('mobile:expiringSoon', { days }) : t('common:labels:valid');
};

const expiryText = ({ notAfter: date, daysUntilExpiry: days = 0 }: CertificateStatus, t: TFunction) =>
  date && days > 0 ? t('mobile:expiresOn', { date, days }) : date;

const rowsOf = (status: CertificateStatus, t: TFunction): [label: string, value?: string][] => [
  [t('common:labels:status'), statusText(status, t)],
  [t('mobile:certificateAlias'), status.alias],
  [t('mobile:subject'), status.subject],
  [t('mobile:issuer'), status.issuer],
  [t('mobile:expires'), expiryText(status, t)],
  [t('mobile:fingerprint'), status.fingerprint],
];

/** The certificate with which the app names itself to the server, if there is one. */
export const NetworkSecurity = ({ onBack }: { onBack: () => void }) => {
  const { t } = useTranslation();
  const explanationColor = useSelect(({ theme }) => theme.textColor.SECONDARY);
  const [loading, setLoading] = useState(true);
  const [status, setStatus] = useState<CertificateStatus>({});
  const [selecting, setSelecting] = useState(false);

  useEffect(() => {
    getMTLSStatus()
      .then(setStatus, () => undefined)
      .finally(() => setLoading(false));
  }, []);

  const select = async () => {
    setSelecting(true);
    try {
      if (await selectCertificate()) setStatus(await getMTLSStatus());
    } catch {
      Alert.alert(t('common:labels:error'), t('mobile:certSelectFailed'));
    }
    setSelecting(false);
  };

  const { hasCertificate, managedAlias: alias } = status;
  const rows = hasCertificate ? rowsOf(status, t) : [[t('common:labels:status'), t('mobile:noCertificate')]];
  return (
    <View style={styles.page}>
      <ScreenHeader label={t('mobile:securityCertificate')} onPressBack={onBack} />
      {loading ? (
        <View style={absMiddle}>
          <Spinner color={QM_LIGHT_GREEN} />
        </View>
      ) : (
        <ScrollView>
          {rows.map(([label, value = t('common:labels:unknown')]) => (
            <InputListItem key={label} label={label} value={value} updateStateOnChange />
          ))}
          {!hasCertificate && (
            <Text style={[styles.explanation, { color: explanationColor }]}>
              {alias ? t('mobile:managedCertificateInaccessible', { alias }) : t('mobile:certificateRequired')}
            </Text>
          )}
          {MTLS_CERT_SELECTION && (
            <Touch disabled={selecting} onPress={select} style={styles.select}>
              {selecting ? (
                <Spinner size="small" color={QM_GRAYSCALE_2} />
              ) : (
                <Text style={styles.selectText}>{t(hasCertificate ? 'mobile:changeCertificate' : 'mobile:selectCertificate')}</Text>
              )}
            </Touch>
          )}
        </ScrollView>
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  page: { flex: 1 },
  explanation: { padding: 24, ...font.REGULAR, fontSize: textBaseSize, lineHeight: 22, textAlign: 'center' },
  select: { ...absMiddle, minHeight: 50, margin: 15, borderRadius: 14, backgroundColor: QM_LIGHT_GREEN },
  selectText: { color: QM_GRAYSCALE_2, ...font.BOLD, fontSize: textBaseSize },
});
