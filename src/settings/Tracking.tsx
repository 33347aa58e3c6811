/*
 * Shows the present tracking mode in a row and opens the window to change it; the two share no
 * callback for the new mode, because the window writes it to the store and this row reads it from
 * there.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useSelect } from '../store/hooks';
import { InputListItem } from '../ui/InputListItem';
import { Page } from './Page';
import { MODE_LABELS, SetTrackingModal } from './SetTrackingModal';

export const Tracking = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  const mode = useSelect((state) => state.trackingMode);
  const [isChoosing, setIsChoosing] = useState(false);
  return (
    <Page label={t('settings:menu:tracking')} onPressBack={onPressBack}>
      <InputListItem
        label={t('common:labels:trackingMode')}
        value={t(MODE_LABELS[mode] ?? 'common:labels:unknown')}
        updateStateOnChange
        onPress={() => setIsChoosing(true)}
      />
      <SetTrackingModal visible={isChoosing} onRequestClose={() => setIsChoosing(false)} />
    </Page>
  );
};
