import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { deepLinks } from '../data/links/service';
import { QrScanner } from './QrScanner';

/** Follows the first of the app's links that it sees, and passes over all other codes. */
export const QrScannerScreen = ({ onBack }: { onBack: () => void }) => {
  const { t } = useTranslation();
  const followed = useRef(false);

  const follow = (text: string) => {
    if (followed.current || !deepLinks.validate(text)) return;
    followed.current = true;
    onBack();
    void deepLinks.parse(text);
  };
  return <QrScanner title={t('mobile:scanQR')} onBarCodeRead={({ value }) => follow(value)} onBack={onBack} />;
};
