/*
 * Shows the map areas kept on the device in a window, grouped into sections, and lets the user
 * delete one of them or all. Until the sections arrive it shows a waiting view, and when none of
 * them holds an entry it shows a short text instead of the list. A press on delete removes nothing
 * by itself: it puts a question into local state, and only the confirmation dialog drawn beside
 * the window calls the parent's handler. The list itself changes only through new data from the
 * parent.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SectionList, StyleSheet, Text, View } from 'react-native';
import { ERROR, INFO_BACKGROUND, QM_BLUE, QM_ORANGE, QM_WHITE } from '../../core/colors';
import { formatShortHours, readDate } from '../../core/dates';
import { METADATA, OfflineViewState, type OfflineViewInfo } from '../../data/drawings/pageContract';
import { FileIcons } from '../../icons/files';
import { MapToolIcons } from '../../icons/mapTools';
import { useSelect } from '../../store/hooks';
import { IconButton } from '../../ui/IconButton';
import { featureModals } from '../../ui/modalRegistry';
import { PushButton } from '../../ui/PushButton';
import { centeredRow, font, fontColor } from '../../ui/styles';
import { useRowsClearOfTalk } from '../../ui/talkButton';
import { Collecting } from './CreateOfflineView';
import type { OfflineSection } from '../../data/drawings/offlineViews';
import { WindowFrame } from './WindowFrame';

/**
 * Read once, when this module is evaluated: the registry must already hold Confirmation by then.
 */
const { Confirmation } = featureModals;

/**
 * Wording and border colour for each known state. The type admits undefined because a state is a
 * plain number and may have no entry here.
 */
const STATES: Record<number, { text: string; color: string } | undefined> = {
  [OfflineViewState.PENDING]: { text: 'common:labels:pending', color: ERROR },
  [OfflineViewState.DOWNLOADING]: { text: 'common:labels:downloading', color: ERROR },
  [OfflineViewState.DOWNLOADED]: { text: 'common:labels:downloaded', color: QM_BLUE },
  [OfflineViewState.CANCELLED]: { text: 'common:labels:cancelled', color: QM_ORANGE },
};
/**
 * Stands in for every state without an entry in STATES, so an unknown number is shown as an error
 * and does not break the row.
 */
const FAILED = { text: 'common:labels:error', color: ERROR };

const SectionHeader = ({ name }: { name: string }) => (
  <Text role="heading" style={styles.section}>
    {name}
  </Text>
);

/**
 * The list spreads a whole view record into these props and adds onDelete, which here only opens
 * the question. The name is repeated in the button's accessibility label, since otherwise all the
 * delete buttons would be read out alike.
 */
const SectionItem = ({ name, state, created, upToZoomLevel, onDelete }: OfflineViewInfo & { onDelete: () => void }) => {
  const { t } = useTranslation();
  const { text, color } = STATES[state] ?? FAILED;
  return (
    <View style={[styles.row, { borderColor: color }]}>
      <View style={styles.facts}>
        <View style={styles.line}>
          <Text style={styles.name}>{name}</Text>
          {upToZoomLevel > Number(METADATA) && <Text style={styles.fact}>{t('wb:uptoZoomLevel', { zoom: upToZoomLevel })}</Text>}
        </View>
        <View style={styles.line}>
          <Text style={styles.fact}>{t(text)}</Text>
          <Text style={styles.fact}>{formatShortHours(readDate(created))}</Text>
        </View>
      </View>
      <IconButton
        svgFunction={FileIcons.trashIcon()}
        svgWidth={24}
        svgHeight={24}
        btnStyle={styles.delete}
        onPress={onDelete}
        accessibilityLabel={`${t('common:actions:delete')}, ${name}`}
      />
    </View>
  );
};

type Properties = {
  visible: boolean;
  /** It comes once the page has looked. */
  data?: readonly OfflineSection[];
  /**
   * Both ids are needed, in this order: askFor takes them from the pressed view as layerId and id.
   */
  onDelete: (layerId: string, viewId: string) => void;
  onDeleteAll: () => void;
  onRequestClose: () => void;
};

/** The parts of the map that this device keeps. */
export const OfflineMaps = ({ visible, data, onDelete, onDeleteAll, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const room = useRowsClearOfTalk();
  // Undefined means that no dialog is shown. The callback sits inside an object because React
  // would take a bare function given to the setter for an updater and call it at once, which here
  // would delete without asking.
  const [question, setQuestion] = useState<{ message: string; onConfirm: () => void }>();

  // The closure keeps the ids of the pressed view, so the confirmation concerns that view even if
  // the list is rendered anew while the question is open.
  const askFor = ({ layerId, id, name }: OfflineViewInfo) =>
    setQuestion({ message: t('wb:confirmDeleteMap', { name }), onConfirm: () => onDelete(layerId, id) });
  const askForAll = () => setQuestion({ message: t('common:msg:confirmDeleteAllMaps'), onConfirm: onDeleteAll });

  // Sections can be present and still be empty: [{ data: [] }] gives false and leads to the text
  // for no maps. Without data the result is undefined, and the waiting view is shown.
  const hasViews = data?.some((section) => section.data.length);
  return (
    <>
      <WindowFrame visible={visible} icon={MapToolIcons.offlineMaps()} title={t('wb:offlineMaps')} onClose={onRequestClose}>
        {!data && <Collecting />}
        {data && !hasViews && <Text style={styles.none}>{t('wb:noOfflineMaps')}</Text>}
        {data && hasViews && (
          <SectionList
            sections={data}
            stickySectionHeadersEnabled
            keyExtractor={({ id }) => id}
            renderSectionHeader={({ section }) => <SectionHeader name={section.name} />}
            renderItem={({ item }) => <SectionItem {...item} onDelete={() => askFor(item)} />}
            ListFooterComponent={
              <PushButton theme={theme} text={t('common:actions:deleteAll')} iconColor={ALARMING} style={styles.all} onPress={askForAll} />
            }
            contentContainerStyle={room}
          />
        )}
      </WindowFrame>
      {question && (
        <Confirmation
          visible
          message={question.message}
          handleConfirm={() => {
            // The action runs before the question is cleared. If it throws, the dialog stays open.
            question.onConfirm();
            setQuestion(undefined);
          }}
          handleCancel={() => setQuestion(undefined)}
        />
      )}
    </>
  );
};

/**
 * Declared below the component that uses it, which works because it is read only while rendering,
 * after the whole module has been evaluated. The same goes for the styles.
 */
const ALARMING = '#ff8181';

const styles = StyleSheet.create({
  none: { margin: 'auto', padding: 24, color: QM_WHITE, ...font.REGULAR, fontSize: 18, textAlign: 'center' },
  section: {
    paddingHorizontal: 15,
    paddingVertical: 8,
    color: QM_WHITE,
    backgroundColor: INFO_BACKGROUND,
    ...font.BOLD,
    fontSize: 16,
  },
  row: { ...centeredRow, minHeight: 64, borderStartWidth: 6, paddingStart: 12 },
  facts: { flex: 1, gap: 4, paddingVertical: 8 },
  line: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 12 },
  name: { flexShrink: 1, color: QM_WHITE, ...font.BOLD, fontSize: 16 },
  fact: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: 14 },
  delete: { width: 60, minHeight: 64 },
  all: { margin: 15 },
});
