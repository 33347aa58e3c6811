/*
 * Shows a spinner, or a message with a retry button once something went wrong. The caller owns the
 * state and passes it in as flags; retrying only calls back.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { Buttons } from './Buttons';
import { Spinner } from './Spinner';
import { absMiddle, font, fontColor, textBaseSize } from './styles';
import { useTalkSide } from './talkButton';
import { UrgentText } from './Urgent';

/**
 * `failed` or `broken` brings up the message, and `children` with it; `outdated` alone changes
 * just the words, so the spinner stays.
 */
type ProgressProps = { failed: boolean; outdated?: boolean; broken?: boolean; onRetry: () => void; children?: ReactNode };

/**
 * Gives the translation keys of the message and of its button, in that order. `outdated` wins over
 * `broken`.
 */
const wordsFor = (outdated?: boolean, broken?: boolean) => {
  if (outdated) return ['mobile:upgradePolicy:updateHeader', 'common:actions:reload'];
  return [broken ? 'common:err:sorrySomethingWrong' : 'common:err:checkConnection', 'common:actions:retry'];
};

/** A part of the app that is being fetched, or could not be fetched or drawn. */
export const Progress = ({ failed, outdated, broken, onRetry, children }: ProgressProps) => {
  const { t } = useTranslation();
  // `paddingEnd` wins over the general `padding` of the style, so the edge has to be added in
  // again here.
  const paddingEnd = EDGE + useTalkSide();
  const [reason, retry] = wordsFor(outdated, broken);
  return (
    <View style={[styles.middle, { paddingEnd }]} pointerEvents="box-none">
      {failed || broken ? (
        <>
          <UrgentText style={styles.text}>{t(reason)}</UrgentText>
          <Buttons.Default title={t(retry)} onPress={onRetry} />
          {children}
        </>
      ) : (
        <Spinner color={QM_GREEN} />
      )}
    </View>
  );
};

const EDGE = 20;

const styles = StyleSheet.create({
  middle: { ...absMiddle, gap: 15, padding: EDGE },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
});
