/*
 * Lets the user name a map area and choose the highest zoom level to download. The tile counts per
 * level come in with the data; the chosen maximum cuts them down to the levels at or below it, and
 * this reduced table feeds the total and the marking of the rows, and is handed to onStartDownload
 * with the name. Only the name and the maximum are state, so everything else follows from them on
 * each render.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ERROR, QM_GREEN_TRANSPARENT, QM_LIGHT_GREEN, QM_WHITE } from '../../core/colors';
import { flashMessage } from '../../core/flashMessage';
import { pickBy } from '../../core/utils';
import { METADATA, type ZoomTileCounts } from '../../data/drawings/pageContract';
import { MapToolIcons } from '../../icons/mapTools';
import { useSelect } from '../../store/hooks';
import { LegacyTextBox } from '../../ui/LegacyTextBox';
import { PushButton } from '../../ui/PushButton';
import { centeredRow, font } from '../../ui/styles';
import { TALK_TOP, useBelowTalk } from '../../ui/talkButton';
import { Touch } from '../../ui/Touch';
import { isNotEmpty } from '../../ui/validators';
import { Fact, LevelHeadings, StorageFact, useLevelName } from './offlineFacts';
import type { OfflineViewData } from '../../data/drawings/offlineViews';

/** Fewer tiles are no choice: they come along. */
const LISTED_FROM = 10;
/**
 * Only a total above this turns red: 10,000 tiles are still shown in white, 10,001 are not.
 */
const MANY = 10_000;
const FOOTER = 80;

/**
 * Keys of the table are strings, so they are turned into numbers before the comparison. With a
 * maximum of 12, the table { 9: 12, 12: 40, 13: 150 } keeps 9 and 12.
 */
const tilesUpTo = (counts: ZoomTileCounts, maxZoom: number): ZoomTileCounts => pickBy(counts, (_, zoom) => Number(zoom) <= maxZoom);
/**
 * Adds up every entry, that of METADATA included if there is one; an empty table gives 0. The
 * progress view uses it too, so both count alike.
 */
export const countTiles = (counts: ZoomTileCounts) => Object.values(counts).reduce((sum, count) => sum + count, 0);

type Properties = { data: OfflineViewData; onStartDownload: (name: string, zoomTileCounts: ZoomTileCounts) => void };

/** Under which name the map is kept, and how near one can come to it later. */
export const OfflineViewChoice = ({ data: { zoomTileCounts, storage, layerName }, onStartDownload }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const nameOf = useLevelName();
  const [name, setName] = useState('');
  // Starts at the highest level, which means everything is chosen. The initializer runs on the
  // first render only, so counts that arrive later do not move the choice.
  const [maxZoom, setMaxZoom] = useState(() => Math.max(...Object.keys(zoomTileCounts).map(Number)));
  useBelowTalk(FOOTER);

  const chosen = tilesUpTo(zoomTileCounts, maxZoom);
  const total = countTiles(chosen);
  // Levels with fewer than LISTED_FROM tiles get no row but stay in the download. With { 10: 2,
  // 11: 9, 12: 30, 13: 110 } only 13 and 12 are listed, and picking 12 still loads 2 + 9 + 30 = 41
  // tiles. METADATA sorts first, the others from high to low.
  const levels = Object.keys(zoomTileCounts)
    .filter((zoom) => zoomTileCounts[zoom] >= LISTED_FROM)
    .sort((a, b) => Number(b === METADATA) - Number(a === METADATA) || Number(b) - Number(a));
  return (
    <>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        <LegacyTextBox label={t('common:labels:name')} clearable validators={[isNotEmpty]} onChange={setName} style={styles.name} />
        <StorageFact storage={storage} />
        <Fact label={t('wb:baseLayer')}>{layerName}</Fact>
        <Touch onPress={() => flashMessage(t('wb:tileSizeWarning'))}>
          <Fact label={t('wb:totalTiles')} color={total > MANY ? ERROR : QM_WHITE}>
            {total} ({t('common:labels:selectBelow')})
          </Fact>
        </Touch>
        <LevelHeadings second="wb:tileCount" />
        <View role="radiogroup">
          {levels.map((zoom) => {
            // Marks every level that will be loaded, while aria-checked is true only for the
            // maximum itself: with 12 picked, 11 is marked too but not checked.
            const isChosen = zoom in chosen;
            return (
              <Touch
                key={zoom}
                role="radio"
                aria-checked={Number(zoom) === maxZoom}
                onPress={() => setMaxZoom(Number(zoom))}
                style={[styles.level, isChosen && styles.chosen]}
              >
                <Text style={[styles.text, isChosen && styles.strong]}>{nameOf(zoom)}</Text>
                <Text style={[styles.text, isChosen && styles.strong]}>{zoomTileCounts[zoom]}</Text>
              </Touch>
            );
          })}
        </View>
      </ScrollView>
      <View style={styles.footer}>
        <PushButton
          theme={theme}
          text={t('common:actions:startDownload')}
          svgFunction={MapToolIcons.downloadMap}
          iconSize={28}
          iconColor={QM_LIGHT_GREEN}
          disabled={!name}
          onPress={() => onStartDownload(name, chosen)}
        />
      </View>
    </>
  );
};

/**
 * Each level row has its start border from the beginning and chosen only colours it, so the text
 * does not shift when the choice changes.
 */
const styles = StyleSheet.create({
  content: { paddingBottom: TALK_TOP.tab },
  name: { margin: 15 },
  level: { ...centeredRow, justifyContent: 'space-between', minHeight: 44, paddingHorizontal: 15, borderStartWidth: 4 },
  chosen: { borderColor: QM_LIGHT_GREEN, backgroundColor: QM_GREEN_TRANSPARENT },
  text: { color: QM_WHITE, ...font.REGULAR, fontSize: 16 },
  strong: { ...font.BOLD },
  footer: { padding: 12 },
});
