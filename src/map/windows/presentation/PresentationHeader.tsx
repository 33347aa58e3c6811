/*
 * Draws the top row of a category's screen: a back arrow, the title in the free space, and a
 * switch for classic mode. It keeps no state of its own, so the switch changes its look only when
 * the caller passes a new value for classic.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_3, QM_GREEN_TRANSPARENT, QM_LIGHT_GREEN, QM_WHITE } from '../../../core/colors';
import { MiddleText } from '../../../platform/middleText';
import { BackArrow } from '../../../ui/BackArrow';
import { centeredRow, font } from '../../../ui/styles';
import { Touch } from '../../../ui/Touch';

/**
 * The tap handler is not told the new state; the caller has to derive it from the classic it
 * passed in.
 */
type Properties = { label: string; onBack: () => void; classic: boolean; onClassic: () => void };

/** The title of a category, and the switch to the old way of drawing it. */
export const PresentationHeader = ({ label, onBack, classic, onClassic }: Properties) => {
  const { t } = useTranslation();
  return (
    <View style={styles.header}>
      <BackArrow onPress={onBack} />
      <View style={styles.title}>
        <MiddleText role="heading" style={styles.text}>
          {label}
        </MiddleText>
      </View>
      <Touch role="switch" aria-checked={classic} onPress={onClassic} hitSlop={10} style={[styles.classic, classic && styles.on]}>
        <Text style={styles.mode}>
          {classic ? '✓ ' : ''}
          {t('presentation:header:modeClassic')}
        </Text>
      </Touch>
    </View>
  );
};

/**
 * The switch may take a third of the row at most, so a long translation cannot crowd out the
 * title. Its on state shows in the background and in the check mark, not by colour alone.
 */
const styles = StyleSheet.create({
  header: { ...centeredRow, gap: 10, minHeight: 58, paddingHorizontal: 10 },
  title: { ...centeredRow, flex: 1, justifyContent: 'center', minWidth: 0 },
  text: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 20 },
  classic: {
    justifyContent: 'center',
    maxWidth: '33%',
    minHeight: 36,
    paddingHorizontal: 10,
    borderRadius: 6,
    backgroundColor: QM_GRAYSCALE_3,
  },
  on: { backgroundColor: QM_GREEN_TRANSPARENT },
  mode: { color: QM_WHITE, ...font.REGULAR, fontSize: 14, textAlign: 'center' },
});
