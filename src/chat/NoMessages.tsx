/*
 * Stands in for an empty message list: it asks for older messages until the chat counts as read,
 * showing progress or the failure meanwhile, and then says that there are none. The effect depends
 * on isRead and on a count of tries, so a retry merely raises that count to have the request made
 * again.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasConnection } from '../data/account/slices';
import { fetchOlderMessages } from '../data/chat/history';
import { isChatRead } from '../data/chat/selectors';
import { untilAnswered } from '../net/question';
import { RequestError } from '../net/request';
import { CrashReporter } from '../platform/crash';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Progress } from '../ui/Progress';
import { absMiddle, cover, font } from '../ui/styles';

/** In an empty conversation. That of a set which one has just joined has not been asked for yet. */
export const NoMessages = () => {
  const { t } = useTranslation();
  const color = useSelect(({ theme }) => theme.textColor.PRIMARY);
  const isRead = useSelect(isChatRead);
  const isOnline = useSelect(hasConnection);
  const [isRefused, setRefused] = useState(false);
  const [tries, setTries] = useState(0);
  useEffect(() => {
    if (isRead) return undefined;
    // Cleared when the component goes or the effect runs anew, so that a late failure does not
    // mark the current try as refused.
    let isShown = true;
    untilAnswered(
      () => dispatch(fetchOlderMessages()),
      () => isShown,
    ).catch((error) => {
      // A RequestError is shown but not reported; any other error is both.
      if (!(error instanceof RequestError)) CrashReporter.report(error);
      if (isShown) setRefused(true);
    });
    return () => void (isShown = false);
  }, [isRead, tries]);
  const retry = () => {
    setRefused(false);
    setTries(tries + 1);
  };

  if (!isRead) {
    // Being offline takes precedence: a refusal is passed on as broken once there is a connection.
    return (
      <View pointerEvents="box-none" style={cover}>
        <Progress failed={!isOnline} broken={isOnline && isRefused} onRetry={retry} />
      </View>
    );
  }
  return (
    <View pointerEvents="none" style={styles.middle}>
      <Text role="status" style={[styles.text, { color }]}>
        {t('common:msg:noFoundNoun', { noun: t('common:labels:messages') })}
      </Text>
    </View>
  );
};

const styles = StyleSheet.create({
  middle: { ...cover, ...absMiddle, padding: 24 },
  text: { ...font.REGULAR, fontSize: 16, textAlign: 'center' },
});
