/*
 * Shows CameraView in a modal window; the same onRequestClose serves the window and the view, and
 * the other properties pass through to the view.
 */
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { ModalWindow } from '../ui/ModalWindow';
import { CameraView } from './CameraView';

/** The camera in a window of its own. */
export const CameraModal = ({ visible = true, ...view }: ComponentProps<typeof CameraView> & { visible?: boolean }) => {
  const { t } = useTranslation();
  return (
    <ModalWindow visible={visible} onRequestClose={view.onRequestClose} accessibilityLabel={t('common:labels:camera')}>
      <CameraView modal {...view} />
    </ModalWindow>
  );
};
