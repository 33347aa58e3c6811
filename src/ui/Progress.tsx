import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { Buttons } from './Buttons';
import { Spinner } from './Spinner';
import { absMiddle, font, fontColor, textBaseSize } from './styles';
import { UrgentText } from './Urgent';

type ProgressProps = { failed: boolean; broken?: boolean; onRetry: () => void; children?: ReactNode };

/** A part of the app that is being fetched, or could not be fetched or drawn. */
export const Progress = ({ failed, broken, onRetry, children }: ProgressProps) => {
  const { t } = useTranslation();
  return (
    <View style={styles.middle} pointerEvents="box-none">
      {failed || broken ? (
        <>
          <UrgentText style={styles.text}>{t(broken ? 'common:err:sorrySomethingWrong' : 'common:err:checkConnection')}</UrgentText>
          <Buttons.Default title={t('common:actions:retry')} onPress={onRetry} />
          {children}
        </>
      ) : (
        <Spinner color={QM_GREEN} />
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  middle: { ...absMiddle, gap: 15, padding: 20 },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
});
