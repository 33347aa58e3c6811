import { useTranslation } from 'react-i18next';
import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native';

/** Turns while something is on its way, and says so. */
export const Spinner = (look: ActivityIndicatorProps) => {
  const { t } = useTranslation();
  return <ActivityIndicator accessibilityLabel={t('common:actions:loading')} size="large" {...look} />;
};
