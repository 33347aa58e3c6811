import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { AppServices } from '../data/services';
import { QrScanner } from './QrScanner';

/** Follows the first of the app's links that it sees, and passes over all other codes. */
export const QrScannerScreen = ({ onBack }: { onBack: () => void }) => {
  const { t } = useTranslation();
  const followed = useRef(false);

  const follow = (text: string) => {
    const { DeepLink } = AppServices;
    if (followed.current || !DeepLink.validate(text)) return;
    followed.current = true;
    onBack();
    void DeepLink.parse(text);
  };
  return <QrScanner title={t('mobile:scanQR')} onBarCodeRead={({ value }) => follow(value)} onBack={onBack} />;
};
