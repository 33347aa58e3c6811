import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { QM_BLACK, QM_GREEN } from '../core/colors';
import { goBack } from '../data/view/navigation';
import { Buttons } from './Buttons';
import { ModalWindow } from './ModalWindow';
import type { StandIn } from './onDemand';
import { ScreenHeader } from './ScreenHeader';
import { absMiddle, font, fontColor, textBaseSize } from './styles';

type ProgressProps = { failed: boolean; onRetry: () => void; children?: ReactNode };

/** A part of the app that is being fetched, or could not be. */
const Progress = ({ failed, onRetry, children }: ProgressProps) => {
  const { t } = useTranslation();
  return (
    <View style={styles.middle}>
      {failed ? (
        <>
          <Text role="alert" style={styles.text}>
            {t('common:err:checkConnection')}
          </Text>
          <Buttons.Default title={t('common:actions:retry')} onPress={onRetry} />
          {children}
        </>
      ) : (
        <ActivityIndicator size="large" color={QM_GREEN} accessibilityLabel={t('common:actions:loading')} />
      )}
    </View>
  );
};

/** Stands in for a screen below the tab bar. */
export const TabOnItsWay: StandIn = Progress;

/** Stands in for a screen that has the whole app, and has a way back. */
export const PageOnItsWay: StandIn = (progress) => (
  <View style={styles.page}>
    <ScreenHeader onPressBack={goBack} />
    <Progress {...progress} />
  </View>
);

/** Stands in for a window once it is opened. */
export const WindowOnItsWay: StandIn = ({ properties, ...progress }) => {
  const { t } = useTranslation();
  const { visible = true, onRequestClose = properties.handleCancel } = properties;
  return (
    <ModalWindow visible={visible} onRequestClose={onRequestClose}>
      <Progress {...progress}>{onRequestClose && <Buttons.Text title={t('common:actions:cancel')} onPress={onRequestClose} />}</Progress>
    </ModalWindow>
  );
};

/** For what has nothing to show of its own. */
export const NothingYet: StandIn = () => null;

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: QM_BLACK },
  middle: { ...absMiddle, gap: 15, padding: 20 },
  text: { color: fontColor.PRIMARY, fontFamily: font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
});
