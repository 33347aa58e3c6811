import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_BLACK } from '../core/colors';
import { goBack } from '../data/view/navigation';
import { Buttons } from './Buttons';
import { ModalWindow } from './ModalWindow';
import { Progress } from './Progress';
import type { StandIn } from './onDemand';
import { ScreenHeader } from './ScreenHeader';
import { STATUS_BAR_HEIGHT } from './styles';

/** Stands in for a screen below the tab bar. */
export const TabOnItsWay: StandIn = Progress;

/** Stands in for a screen that has the whole app, and has a way back. */
export const PageOnItsWay: StandIn = ({ properties, ...progress }) => (
  <View style={styles.page}>
    <ScreenHeader onPressBack={properties.onBack ?? goBack} />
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

const AGAIN_MS = 5000;

/** For what has nothing to show of its own. What could not be drawn is tried again: it may be the way to the emergency button. */
export const NothingYet: StandIn = ({ broken, onRetry }) => {
  useEffect(() => {
    if (!broken) return;
    const timer = setTimeout(onRetry, AGAIN_MS);
    return () => clearTimeout(timer);
  }, [broken, onRetry]);
  return null;
};

/** Keeps the place of the strip on top, so that the page below does not move when that comes. */
export const StripOnItsWay: StandIn = (progress) => (
  <View style={{ height: STATUS_BAR_HEIGHT }}>
    <NothingYet {...progress} />
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: QM_BLACK },
});
