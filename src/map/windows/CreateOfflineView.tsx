/*
 * Leads through keeping a map for offline use in one window: waiting for the data, choosing what
 * to load, then watching the progress. Which of the three is shown follows from `data`, which the
 * caller supplies, and from the local `started`. Breaking off passes through a confirmation that
 * remembers whether the window should close as well.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { QM_WHITE } from '../../core/colors';
import { OfflineViewState, type ZoomTileCounts } from '../../data/drawings/pageContract';
import { MapToolIcons } from '../../icons/mapTools';
import { Shield } from '../../ui/Layer';
import { featureModals } from '../../ui/modalRegistry';
import { font } from '../../ui/styles';
import { OfflineViewChoice } from './OfflineViewChoice';
import { OfflineViewProgress } from './OfflineViewProgress';
import type { OfflineViewData } from '../../data/drawings/offlineViews';
import { WindowFrame } from './WindowFrame';

const { Confirmation } = featureModals;

export const Collecting = () => {
  const { t } = useTranslation();
  return (
    <Text role="status" style={styles.collecting}>
      {t('wb:collectingMapViewData')}
    </Text>
  );
};

type Properties = {
  visible: boolean;
  /** It comes once the page has counted its tiles. */
  data?: OfflineViewData;
  onStartDownload: (name: string, zoomTileCounts: ZoomTileCounts) => void;
  /**
   * Called only after the user has confirmed the question.
   */
  onCancelDownload: () => void;
  onRequestClose: () => void;
};

/** Keeps what the map shows for use without a network. */
export const CreateOfflineView = ({ visible, data, onStartDownload, onCancelDownload, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const [started, setStarted] = useState(false);
  /** Asks whether to break off, and whether the window goes too. */
  const [question, setQuestion] = useState<'cancel' | 'close'>();
  // A cancelled download counts as finished just like a complete one. While `data` is missing this
  // is false.
  const finished = data?.state === OfflineViewState.DOWNLOADED || data?.state === OfflineViewState.CANCELLED;

  const start = (name: string, counts: ZoomTileCounts) => {
    onStartDownload(name, counts);
    // From here on the progress replaces the choice. Nothing sets this back, so another download
    // needs a newly mounted window.
    setStarted(true);
  };
  // Before the start and after the end the window closes at once; only in between does it ask.
  const close = () => (started && !finished ? setQuestion('close') : onRequestClose());
  const confirm = () => {
    onCancelDownload();
    setQuestion(undefined);
    // `question` still has the value of this render, although its state was cleared a line
    // earlier. With 'cancel' the window stays open on the progress view; with 'close' it goes too.
    if (question === 'close') onRequestClose();
  };
  return (
    <>
      <WindowFrame visible={visible} icon={MapToolIcons.downloadMap()} title={t('wb:downloadMap')} onClose={close}>
        {!data && <Collecting />}
        {data && !started && <OfflineViewChoice data={data} onStartDownload={start} />}
        {data && started && <OfflineViewProgress data={data} completed={finished} onCancelDownload={() => setQuestion('cancel')} />}
        {/* "Cancel" comes where "Start Download" was. */}
        {started && <Shield />}
      </WindowFrame>
      {question && (
        <Confirmation
          visible
          message={t('common:msg:confirmCancelDownloadMap')}
          handleConfirm={confirm}
          handleCancel={() => setQuestion(undefined)}
        />
      )}
    </>
  );
};

const styles = StyleSheet.create({
  collecting: { margin: 'auto', padding: 24, color: QM_WHITE, ...font.REGULAR, fontSize: 18, textAlign: 'center' },
});
