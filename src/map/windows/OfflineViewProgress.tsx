/*
 * Shows how a download of map tiles is getting on, with one bar for the whole and one for each
 * zoom level. The planned tile counts are the totals, and the progress tuples tell how many of
 * those tiles are accounted for. It keeps no state of its own: each new data object from the
 * parent redraws the bars, and once completed is set the footer with the cancel button goes away.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ERROR, QM_BLUE, QM_GREEN, QM_WHITE } from '../../core/colors';
import type { TileProgress } from '../../data/drawings/pageContract';
import { scrollsByKeys } from '../../platform/focus';
import { useSelect } from '../../store/hooks';
import { PushButton } from '../../ui/PushButton';
import { centeredRow, font } from '../../ui/styles';
import { TALK_TOP, useBelowTalk } from '../../ui/talkButton';
import { Fact, LevelHeadings, StorageFact, useLevelName } from './offlineFacts';
import type { OfflineViewData } from '../../data/drawings/offlineViews';
import { countTiles } from './OfflineViewChoice';
import { ProgressBar } from './ProgressBar';

const FOOTER = 80;

/**
 * The tuple's order differs from the order drawn: existing tiles come first, then those done, then
 * the failures. A missing tuple counts as zeros, so a level not yet begun has an empty bar. With a
 * total of 200, [50, 100, 10] gives widths of 50, 25 and 5 per cent and the text 80%. ProgressBar
 * uses the colours as keys, so they must differ.
 */
const sectionsOf = ([done, existing, failed]: TileProgress = [0, 0, 0]) => [
  { value: existing, color: QM_BLUE },
  { value: done, color: QM_GREEN },
  { value: failed, color: ERROR },
];

type Properties = { data: OfflineViewData; completed: boolean; onCancelDownload: () => void };

/** How far the download is, for the whole and for each zoom level. */
export const OfflineViewProgress = ({ data, completed, onCancelDownload }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const nameOf = useLevelName();
  // The hook is called on every render and only its argument changes, as hooks may not be skipped;
  // without a footer there is no height to pass.
  useBelowTalk(completed ? undefined : FOOTER);
  const { name, zoomTileCounts, totalProgress, progress, storage, layerName } = data;
  const total = countTiles(zoomTileCounts);
  // Lists every level, even those too small for a row in the choice, from low to high. Compared as
  // strings, 10 would come before 9.
  const levels = Object.keys(zoomTileCounts).sort((a, b) => Number(a) - Number(b));
  return (
    <>
      <ScrollView contentContainerStyle={styles.content} {...scrollsByKeys}>
        <Fact label={t('common:labels:name')}>{name}</Fact>
        <View style={styles.total}>
          <ProgressBar total={total} sections={sectionsOf(totalProgress)} />
        </View>
        <StorageFact storage={storage} />
        <Fact label={t('wb:baseLayer')}>{layerName}</Fact>
        <Fact label={t('wb:totalTiles')}>{total}</Fact>
        <LevelHeadings second="common:labels:progress" />
        {levels.map((zoom) => (
          <View key={zoom} style={styles.level}>
            <Text style={styles.text}>{nameOf(zoom)}</Text>
            <View style={styles.bar}>
              <ProgressBar total={zoomTileCounts[zoom]} sections={sectionsOf(progress?.[zoom])} />
            </View>
          </View>
        ))}
      </ScrollView>
      {!completed && (
        <View style={styles.footer}>
          <PushButton theme={theme} text={t('common:actions:cancel')} disabled={!name} onPress={onCancelDownload} />
        </View>
      )}
    </>
  );
};

const styles = StyleSheet.create({
  content: { paddingBottom: TALK_TOP.tab },
  total: { paddingHorizontal: 15, paddingVertical: 8 },
  level: { ...centeredRow, gap: 15, minHeight: 40, paddingHorizontal: 15 },
  text: { width: '30%', color: QM_WHITE, ...font.REGULAR, fontSize: 16 },
  bar: { flex: 1 },
  footer: { padding: 12 },
});
