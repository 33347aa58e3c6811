/*
 * Lists the lifecycle events of a set below the children it is given, which stand in the header of
 * the list and so scroll with it. The events are fetched when the view opens, when the set changes
 * and when the connections change. The answer is not taken from the request: events, loading flag
 * and error come from the store under the key of the set. Each event becomes a card, and its
 * metadata is put into words key by key.
 */
import type { TFunction } from 'i18next';
import camelCase from 'lodash/camelCase';
import { useCallback, useEffect, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_4, QM_GREEN } from '../core/colors';
import { formatDayTime, readDate } from '../core/dates';
import { entityKey, type LifecycleEvent } from '../data/sets/lifecycle';
import { fetchEntityEvents } from '../data/sets/lifecycleRequests';
import { NO_ANSWER } from '../net/request';
import { scrollsByKeys } from '../platform/focus';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Progress } from '../ui/Progress';
import { Spinner } from '../ui/Spinner';
import { font, textBaseSize } from '../ui/styles';
import { Fact, Heading } from './LifecycleFacts';
import { useRowsClearOfTalk } from '../ui/talkButton';
import { useConnections } from '../ui/useConnections';

/** What has brought a set back into use. */
const SOURCES = new Map([
  ['chat', 'chat'],
  ['map_annotation', 'map'],
  ...['file_add', 'file_share', 'file_copy', 'file_move', 'file_duplicate', 'sitrep'].map((source) => [source, 'fileSystem'] as const),
]);

/**
 * The key picks the translation: extended_until becomes extendedUntil. The order of the checks
 * decides: the deadline is read as a date before numbers are taken as counts, and other values are
 * dropped, so that their key alone speaks. Just source has words for its value.
 */
const inWords = (t: TFunction, key: string, value: unknown) => {
  const name = camelCase(key);
  const text = (values?: object) => t(`lifecyclePolicyEvent:metadataKeys:${name}`, { ...values });
  if (name === 'extendedUntil') return text({ date: formatDayTime(readDate(String(value))) });
  if (typeof value === 'number') return text({ count: value });
  if (name !== 'source') return text();
  // 'sitrep' gives fileSystem, and a source that the map does not know gives unknown. Without that
  // fallback the key would end in undefined.
  return typeof value === 'string' ? t(`lifecyclePolicyEvent:metadataKeys:reactivationSource:${SOURCES.get(value) ?? 'unknown'}`) : '';
};

const EventRow = ({ event: { event_type: type, actor_username: actor, occurred_at: time, metadata } }: { event: LifecycleEvent }) => {
  const { t } = useTranslation();
  // Metadata may be missing. The details then join to an empty text, and the card leaves out that
  // line as it does any fact without a value.
  const details = Object.entries(metadata ?? {}).map(([key, value]) => inWords(t, key, value));
  const facts = [
    { label: t('common:labels:event'), value: t(`lifecyclePolicyEvent:${camelCase(type)}`) },
    { label: t('common:labels:username'), value: actor },
    { label: t('lifecyclePolicyEvent:timestamp'), value: formatDayTime(readDate(time)) },
    { label: t('lifecyclePolicyEvent:metadata'), value: details.join('\n') },
  ];
  return <View style={styles.card}>{facts.map((fact) => (fact.value ? <Fact key={fact.label} {...fact} /> : null))}</View>;
};

/**
 * Two events of the same moment would share a key without their place.
 */
const keyOf = ({ occurred_at }: LifecycleEvent, place: number) => `${occurred_at}-${place}`;

/** What has happened to a set, below what is given. */
export const LifecycleTimeline = ({ type, jid, children }: { type?: string; jid: string; children: ReactNode }) => {
  const { t } = useTranslation();
  const key = entityKey({ type, jid });
  // Undefined as long as nothing is stored for this set, which is not the same as an empty list.
  const events = useSelect(({ lifecycle }) => lifecycle.events.byEntityKey[key]);
  const loading = useSelect(({ lifecycle }) => lifecycle.events.loading[key]);
  // This one error is met here with a way to try again. The panel around it shows the others as
  // text.
  const isUnanswered = useSelect(({ lifecycle }) => lifecycle.events.errors[key] === NO_ANSWER);
  const connections = useConnections();
  const { paddingEnd, paddingBottom } = useRowsClearOfTalk();
  // Without a type there is nothing to ask for yet. When the type arrives, load becomes a new
  // function and the effect below runs again. Without useCallback it would be new at each render,
  // and each render would fetch.
  const load = useCallback(() => {
    if (type) void dispatch(fetchEntityEvents({ type, jid }));
  }, [type, jid]);
  // load does not use connections. They are listed so that a change of them fetches the events
  // anew.
  useEffect(load, [load, connections]);

  // Old events stay during a new fetch, with the spinner above them. The retry and the note that
  // there is no information appear just while no events are stored, and exclude each other.
  const head = (
    <View>
      {children}
      <Heading text={t('lifecycleStatusPanel:timeline')} />
      {loading && <Spinner color={QM_GREEN} />}
      {!events && isUnanswered && <Progress failed onRetry={load} />}
      {!events && !loading && !isUnanswered && <Text style={styles.nothing}>{t('lifecycleStatusPanel:noInfo')}</Text>}
    </View>
  );
  return (
    <FlatList
      data={events}
      keyExtractor={keyOf}
      renderItem={({ item }) => <EventRow event={item} />}
      ListHeaderComponent={head}
      contentContainerStyle={[styles.content, { paddingEnd: EDGE + paddingEnd, paddingBottom }]}
      style={styles.list}
      {...scrollsByKeys}
    />
  );
};

/**
 * Declared below its use, which works because the component reads it when it renders, after the
 * module has run. It is added to the room for the talk button: 70 for that makes 85.
 */
const EDGE = 15;

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { gap: 10, paddingStart: EDGE },
  card: { paddingHorizontal: 15, paddingVertical: 10, borderRadius: 10, backgroundColor: QM_GRAYSCALE_4 },
  nothing: { color: '#fff', ...font.REGULAR, fontSize: textBaseSize },
});
