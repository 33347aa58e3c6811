import { useTranslation } from 'react-i18next';
import type { Theme } from '../core/themes';
import { SelectModal } from '../ui/SelectModal';

/** Stands in for the choice on a map until that has been built. */
export const CoordinateModal = (properties: { visible: boolean; theme: Theme; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const { visible, theme, onRequestClose } = properties;
  const prompt = `${t('wb:setHomeLocation')}: ${t('common:labels:na')}`;
  return <SelectModal confirm visible={visible} theme={theme} prompt={prompt} onRequestClose={onRequestClose} />;
};
