/*
 * Offers the tracking modes and applies the one that is pressed. The mode in force is read from
 * the store, so the mark on a choice follows the store and not the press. `setTrackingMode` is
 * started without waiting, then the optional callbacks run, `onSelect` before `onRequestClose`.
 * `MODE_LABELS` is shared with the screen that shows the present mode.
 */
import { useTranslation } from 'react-i18next';
import { TRACKING_AUTO, TRACKING_INCOGNITO, TRACKING_MANUAL, TRACKING_TACTICAL, type TrackingMode } from '../data/positions/slices';
import { sendManualMode, setTrackingMode } from '../data/positions/tracking';
import { CrashReporter } from '../platform/crash';
import { useSelect } from '../store/hooks';
import { Choice } from './Choice';
import { ChoiceWindow } from './ChoiceWindow';

export const MODE_LABELS: Record<TrackingMode, string> = {
  [TRACKING_AUTO]: 'common:labels:automatic',
  [TRACKING_TACTICAL]: 'common:labels:tactical',
  [TRACKING_MANUAL]: 'common:labels:manual',
  [TRACKING_INCOGNITO]: 'common:labels:disabled',
};
/**
 * Taken from the labels, so a mode added to the record also becomes a choice.
 */
const MODES = Object.keys(MODE_LABELS) as TrackingMode[];

type Properties = { visible: boolean; onSelect?: (mode: TrackingMode) => void; onRequestClose?: () => void };

/** Chooses whether and how often others learn where I am. */
export const SetTrackingModal = ({ visible, onSelect, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const current = useSelect((state) => state.trackingMode);
  const backdrop = useSelect(({ theme }) => theme.modalColor);

  const choose = (mode: TrackingMode) => {
    void setTrackingMode(mode);
    // Manual mode needs this second call. Its failure is only reported and does not keep the
    // window open.
    if (mode === TRACKING_MANUAL) sendManualMode().catch(CrashReporter.report);
    onSelect?.(mode);
    onRequestClose?.();
  };
  return (
    <ChoiceWindow title={t('common:labels:trackingMode')} visible={visible} backdrop={backdrop} onRequestClose={onRequestClose}>
      {MODES.map((mode) => (
        <Choice key={mode} text={t(MODE_LABELS[mode])} isChosen={mode === current} onPress={() => choose(mode)} />
      ))}
    </ChoiceWindow>
  );
};
