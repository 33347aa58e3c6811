import { useEffect, useRef, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Trans } from 'react-i18next/TransWithoutContext';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { INFO_BACKGROUND, QM_BLACK, QM_BLUE, QM_SUCCESS } from '../core/colors';
import { Config, PERMISSIONS_ASKED } from '../core/deviceConfig';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { Alert } from '../platform/alert';
import { scrollsByKeys } from '../platform/focus';
import type { PermissionStatus, PermissionStatuses } from '../platform/permissions';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Touch } from '../ui/Touch';
import { FontIcon, type FontAwesomeName } from '../ui/FontIcon';
import { SvgUri } from '../ui/SvgUri';
import { offerSettings } from '../ui/offerSettings';
import { absMiddle, centeredRow, font, fontColor, textBaseSize, touchTarget } from '../ui/styles';
import { Page } from './Page';
import { checkRequirements, getCategoryStatus, requestCategory, Requirements, type Category } from './requiredPermissions';

const ICON = 200;
/** Lower windows have no room for the icon. */
const ICON_FROM = 400;

/** None until the first check has finished; read again when the user comes back from the system's settings. */
const useRequiredPermissions = (isForeground: boolean) => {
  const { t } = useTranslation();
  const [statuses, setStatuses] = useState<PermissionStatuses>();

  useEffect(() => {
    let isCurrent = true;
    void checkRequirements().then((found) => isCurrent && setStatuses(found));
    return () => {
      isCurrent = false;
    };
  }, [isForeground]);

  const isAsking = useRef(false);
  const request = async (category: Category) => {
    if (isAsking.current) return;
    isAsking.current = true;
    const answers = await requestCategory(category);
    isAsking.current = false;
    setStatuses((known) => ({ ...known, ...answers }));
    const isGranted = Object.values(answers).every((status) => status === 'granted');
    if (!isGranted) offerSettings(t(category.title), t(category.title), t);
  };
  return { statuses, request };
};

type FrameProps = { title: string; button: string; onPress: () => void; children: ReactNode };

const Frame = ({ title, button, onPress, children }: FrameProps) => (
  <View style={styles.page}>
    <View style={styles.titleBar}>
      <Text role="heading" style={[styles.text, styles.bold, styles.middle]}>
        {title}
      </Text>
    </View>
    <ScrollView contentContainerStyle={styles.content} {...scrollsByKeys}>
      {children}
    </ScrollView>
    <Touch onPress={onPress} style={styles.button}>
      <Text style={[styles.text, styles.bold]}>{button}</Text>
    </Touch>
  </View>
);

const MARKS: Record<PermissionStatus, { icon: FontAwesomeName; color: string }> = {
  granted: { icon: 'check', color: 'green' },
  limited: { icon: 'minus', color: 'green' },
  denied: { icon: 'minus', color: 'orange' },
  blocked: { icon: 'times', color: 'red' },
  unavailable: { icon: 'minus', color: 'red' },
};

const Row = ({ title, status }: { title: string; status: PermissionStatus }) => {
  const { t } = useTranslation();
  const { icon, color } = MARKS[status];
  const isGranted = status === 'granted' || status === 'limited';
  return (
    <View
      role="listitem"
      accessible
      aria-label={`${title}: ${t(isGranted ? 'common:labels:enabled' : 'common:labels:disabled')}`}
      style={styles.row}
    >
      <View style={[styles.status, { backgroundColor: color }]}>
        <FontIcon name={icon} size={18} color="#fff" />
      </View>
      <Text style={[styles.text, styles.bold, styles.rowTitle]}>{title}</Text>
    </View>
  );
};

const Overview = ({ statuses, onContinue }: { statuses: PermissionStatuses; onContinue: () => void }) => {
  const { t } = useTranslation();
  const rows = Requirements.map((category) => ({ category, status: getCategoryStatus(category, statuses) }));
  const isGranted = ({ status }: (typeof rows)[number]) => Number(status === 'granted');
  return (
    <Frame title={t('login:permissionWizard:title')} button={t('login:permissionWizard:continue')} onPress={onContinue}>
      <Text style={styles.text}>{t('login:permissionWizard:description')}</Text>
      <Text style={styles.text}>
        <Trans t={t} i18nKey="login:permissionWizard:continuePrompt" components={{ 1: <Text style={styles.bold} /> }} />
      </Text>
      <View role="list" style={styles.list}>
        {rows
          .sort((a, b) => isGranted(a) - isGranted(b))
          .map(({ category, status }) => (
            <Row key={category.title} title={t(category.title)} status={status} />
          ))}
      </View>
    </Frame>
  );
};

type PermissionProps = { category: Category; onGrant: () => void; onSkip: () => void };

const Permission = ({ category, onGrant, onSkip }: PermissionProps) => {
  const { t } = useTranslation();
  const { width, height } = useWindowDimensions();
  const { icon, title, prompt, explanation } = category;
  return (
    <Frame title={t(title)} button={t('login:permissionWizard:grant')} onPress={onGrant}>
      <View style={[styles.question, width > height && styles.sideBySide]}>
        {height > ICON_FROM && <SvgUri width={ICON} height={ICON} svgXmlData={icon} />}
        <View style={styles.words}>
          {explanation && <Text style={[styles.text, styles.middle]}>{t(explanation)}</Text>}
          <Text style={[styles.text, styles.middle]}>{t(prompt)}</Text>
          <Touch onPress={onSkip} style={styles.skip}>
            <Text style={[styles.text, styles.skipText]}>{t('login:permissionWizard:skip').toLowerCase()}</Text>
          </Touch>
        </View>
      </View>
    </Frame>
  );
};

/** Asks for each permission that is missing; what is skipped comes again at the next log-in. */
export const PermissionWizard = () => {
  const { t } = useTranslation();
  const isForeground = useSelect((state) => state.appInForeground);
  const { statuses, request } = useRequiredPermissions(isForeground);
  const [started, setStarted] = useState(false);
  const [skipped, setSkipped] = useState<Category[]>([]);
  const next = statuses && Requirements.find((one) => !skipped.includes(one) && getCategoryStatus(one, statuses) !== 'granted');
  const isComplete = !!statuses && !next;

  useEffect(() => {
    if (!isComplete) return;
    void Config.set(PERMISSIONS_ASKED, '1');
    dispatch(setRoute(ROUTES.loggingIn));
  }, [isComplete]);

  // Whoever has put the phone away answers nothing, but a call for help has to arrive. What was skipped before can wait once more.
  const isLeft = !!next && !started && !isForeground;
  useEffect(() => {
    if (!isLeft) return;
    let isCurrent = true;
    void Config.get(PERMISSIONS_ASKED).then((asked) => asked && isCurrent && dispatch(setRoute(ROUTES.loggingIn)));
    return () => {
      isCurrent = false;
    };
  }, [isLeft]);

  // The logo stays where it is between the pages before and after, mostly for a moment only.
  if (!next) return <Page />;
  if (!started) return <Overview statuses={statuses} onContinue={() => setStarted(true)} />;

  const skip = () =>
    Alert.alert(t('common:msg:warning'), t('login:permissionWizard:skipPrompt'), [
      { text: t('login:permissionWizard:cancel'), style: 'cancel' },
      { text: t('login:permissionWizard:skip'), onPress: () => setSkipped([...skipped, next]) },
    ]);
  return <Permission category={next} onGrant={() => void request(next)} onSkip={skip} />;
};

const centred = { alignItems: 'center', justifyContent: 'center' } as const;
const bar = { ...centred, minHeight: 50, paddingHorizontal: 15, paddingVertical: 6 } as const;

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: QM_BLACK },
  titleBar: { ...bar, backgroundColor: INFO_BACKGROUND },
  content: { flexGrow: 1, alignSelf: 'center', gap: 12, width: '100%', maxWidth: 640, padding: 24 },
  button: { ...bar, backgroundColor: QM_SUCCESS },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, lineHeight: 22 },
  bold: { ...font.BOLD },
  list: { gap: 16, paddingTop: 12 },
  row: { ...centeredRow, gap: 15 },
  status: { ...centred, width: 30, height: 30, borderRadius: 10 },
  rowTitle: { flex: 1 },
  question: { ...absMiddle, gap: 20 },
  sideBySide: { flexDirection: 'row' },
  words: { flexShrink: 1, alignItems: 'center', gap: 20 },
  middle: { textAlign: 'center' },
  skip: touchTarget,
  skipText: { color: QM_BLUE },
});
