// What stands in for screens and windows that have not been built yet. Each goes when its folder registers the real one.
import { ROUTES } from '../data/view/route';
import { useTranslation } from 'react-i18next';
import { registerScreen } from '../ui/screens';
import type { Theme } from '../core/themes';
import { registerModal } from '../ui/modals';
import { NotAvailable } from '../ui/NotAvailable';
import { SelectModal } from '../ui/SelectModal';

const titled = (title: string) => {
  const Placeholder = () => {
    const { t } = useTranslation();
    return <NotAvailable title={t(title)} />;
  };
  return Placeholder;
};

registerScreen(ROUTES.createGroup, async () => titled('mobile:createNew'));
registerScreen(ROUTES.editRoster, async () => titled('common:labels:roster'));

const CoordinateModal = (properties: { visible: boolean; theme: Theme; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const { visible, theme, onRequestClose } = properties;
  const prompt = `${t('wb:setHomeLocation')}: ${t('common:labels:na')}`;
  return <SelectModal confirm visible={visible} theme={theme} prompt={prompt} onRequestClose={onRequestClose} />;
};
registerModal('CoordinateModal', async () => CoordinateModal);
