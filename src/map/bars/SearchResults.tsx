import { useEffectEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_3, QM_WHITE, SEARCH_ICON_COLOR, SEARCH_MARKER } from '../../core/colors';
import { GEOCODER_RESPONSES, type GeocodeResult, type SearchError } from '../../data/drawings/geocoder';
import { marker } from '../../icons/marker';
import { SnapScroll, type SnapScrollHandle } from '../../platform/snapScroll';
import { Spinner } from '../../ui/Spinner';
import { centeredRow, font, textBaseSize } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';
import { UrgentText } from '../../ui/Urgent';

/** Without coordinates the address has no place. */
type PanTo = (coordinates: [lon: number, lat: number] | undefined, label: string, address?: string) => void;
export type SearchResultsProps = {
  searching?: boolean;
  searchResults?: readonly GeocodeResult[] | null;
  searchError?: SearchError | null;
  onPanToSearchMarker: PanTo;
};

/** What an address search has found, or why it has found nothing. */
export const SearchResults = ({ searching, searchResults, searchError, onPanToSearchMarker }: SearchResultsProps) => {
  const { t } = useTranslation();
  if (searching) return <Spinner accessibilityLabel={t('common:actions:searching')} color="white" style={styles.wait} />;
  if (searchError) {
    const text = GEOCODER_RESPONSES[searchError.key ?? ''];
    return <UrgentText style={styles.error}>{text ? t(text) : searchError.reason}</UrgentText>;
  }
  return searchResults?.length ? <Cards results={searchResults} onPanTo={onPanToSearchMarker} /> : null;
};

/** Of the width: a card, and what shows of its neighbours at each side. */
const CARD = 0.7;
const SIDE = (1 - CARD) / 2;
/** A card is chosen while at least this much of it is in view. */
const IN_VIEW = 0.95;

/** The card that rests in the middle, if one does. The offset is counted from the first card. */
const chosenCard = (offset: number, width: number) => {
  const place = offset / (CARD * width);
  const index = Math.round(place);
  return Math.abs(place - index) * CARD <= SIDE + (1 - IN_VIEW) * CARD ? index : undefined;
};

const Cards = ({ results, onPanTo }: { results: readonly GeocodeResult[]; onPanTo: PanTo }) => {
  const [width, setWidth] = useState(0);
  const [chosen, setChosen] = useState(0);
  const [offset] = useState(() => new Animated.Value(0));
  const list = useRef<SnapScrollHandle>(null);
  // On a busy phone the row has come to rest before its last card is drawn as the chosen one.
  const middle = useRef(0);
  const interval = CARD * width;

  const panTo = ({ label = '', lat, lon, address }: GeocodeResult) =>
    onPanTo(typeof lat === 'number' && typeof lon === 'number' ? [lon, lat] : undefined, label, address);
  const begin = useEffectEvent(() => panTo(results[0]));
  useEffect(() => void begin(), []);

  const follow = (next: number) => {
    offset.setValue(next);
    const card = chosenCard(next, width);
    if (card === undefined) return;
    middle.current = Math.min(card, results.length - 1);
    setChosen(middle.current);
  };
  const press = (index: number) => {
    if (index === chosen) panTo(results[index]);
    else list.current?.show(index);
  };
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {width > 0 && (
        <SnapScroll ref={list} interval={interval} inset={SIDE * width} onScroll={follow} onRest={() => panTo(results[middle.current])}>
          {results.map((result, index) => {
            const scale = offset.interpolate({
              inputRange: [(index - 1) * interval, index * interval, (index + 1) * interval],
              outputRange: [0.8, 1.1, 0.85],
              extrapolate: 'clamp',
            });
            return (
              <Animated.View key={result.place_id ?? index} style={[styles.place, { transform: [{ scale }] }]}>
                <Card result={result} isChosen={index === chosen} onPress={() => press(index)} />
              </Animated.View>
            );
          })}
        </SnapScroll>
      )}
    </View>
  );
};

const Card = ({ result, isChosen, onPress }: { result: GeocodeResult; isChosen: boolean; onPress: () => void }) => (
  <Touch aria-current={isChosen} onPress={onPress} style={[styles.card, isChosen && styles.chosen]}>
    <View style={styles.title}>
      <SvgUri svgXmlData={marker(isChosen ? SEARCH_MARKER : SEARCH_ICON_COLOR, 26)} />
      <Text numberOfLines={2} style={styles.label}>
        {result.label}
      </Text>
    </View>
    <Text numberOfLines={3} style={styles.address}>
      {result.address}
    </Text>
  </Touch>
);

const styles = StyleSheet.create({
  wait: { padding: 16 },
  error: { padding: 16, color: QM_WHITE, ...font.BOLD, fontSize: textBaseSize },
  // The card in the middle is drawn a tenth larger than its place.
  place: { height: '100%', paddingHorizontal: 4, paddingVertical: 12 },
  card: {
    flex: 1,
    gap: 4,
    minHeight: 96,
    padding: 10,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: QM_GRAYSCALE_3,
  },
  chosen: { borderColor: QM_WHITE },
  title: { ...centeredRow, gap: 8 },
  label: { flex: 1, color: QM_WHITE, ...font.BOLD, fontSize: textBaseSize },
  address: { color: QM_WHITE, ...font.REGULAR, fontSize: 14 },
});
