// What stands in for screens and windows that have not been built yet. Each goes when its folder registers the real one.
import { useTranslation } from 'react-i18next';
import type { Theme } from '../core/themes';
import { registerModal } from '../ui/modalRegistry';
import { SelectModal } from '../ui/SelectModal';

const CoordinateModal = (properties: { visible: boolean; theme: Theme; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const { visible, theme, onRequestClose } = properties;
  const prompt = `${t('wb:setHomeLocation')}: ${t('common:labels:na')}`;
  return <SelectModal confirm visible={visible} theme={theme} prompt={prompt} onRequestClose={onRequestClose} />;
};
registerModal('CoordinateModal', async () => CoordinateModal);
