import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { fetchOlderMessages } from '../data/chat/history';
import { isChatRead } from '../data/chat/selectors';
import { untilAnswered } from '../net/question';
import { RequestError } from '../net/request';
import { CrashReporter } from '../platform/crash';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Spinner } from '../ui/Spinner';
import { absMiddle, cover, font } from '../ui/styles';

/** In an empty conversation. That of a set which one has just joined has not been asked for yet. */
export const NoMessages = () => {
  const { t } = useTranslation();
  const color = useSelect(({ theme }) => theme.textColor.PRIMARY);
  const isRead = useSelect(isChatRead);
  const [isRefused, setRefused] = useState(false);
  useEffect(() => {
    if (isRead) return undefined;
    let isShown = true;
    untilAnswered(
      () => dispatch(fetchOlderMessages()),
      () => isShown,
    ).catch((error) => {
      if (!(error instanceof RequestError)) CrashReporter.report(error);
      if (isShown) setRefused(true);
    });
    return () => void (isShown = false);
  }, [isRead]);

  return (
    <View pointerEvents="none" style={styles.middle}>
      {isRead || isRefused ? (
        <Text role="status" style={[styles.text, { color }]}>
          {t('common:msg:noFoundNoun', { noun: t('common:labels:messages') })}
        </Text>
      ) : (
        <Spinner color={QM_GREEN} />
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  middle: { ...cover, ...absMiddle, padding: 24 },
  text: { ...font.REGULAR, fontSize: 16, textAlign: 'center' },
});
