import { useTranslation } from 'react-i18next';
import { TabIcons } from '../icons/tabs';
import { FooterItem } from '../ui/FooterItem';
import { TabFooter } from '../ui/TabFooter';
import type { OpenFolder } from './folder';
import { chooseOrder } from './sorting';

/** What can be done in the open folder. */
export const FooterTools = (_: { folder: OpenFolder }) => {
  const { t } = useTranslation();
  return (
    <TabFooter>
      <FooterItem label={t('common:labels:sortBy')} svgFunction={TabIcons.menuBarsIcon} onPress={chooseOrder} />
    </TabFooter>
  );
};
