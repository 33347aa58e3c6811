/*
 * Asks for the camera, and in video mode for the microphone, again whenever the mode changes.
 * After a refusal it offers the device settings, and asks once more when the app returns to the
 * foreground from there.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { VIDEO } from '../data/camera/enums';
import { Camera, type CameraSettings } from '../data/camera/settings';
import { askPermissions } from '../platform/askPermissions';
import { Permissions, type PermissionStatuses } from '../platform/permissions';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { offerSettings } from '../ui/offerSettings';

const { CAMERA, RECORD_AUDIO } = Permissions;

/** Whether the camera may be used, and for videos the microphone. Nothing until that has been answered. */
export const useCameraAccess = (mode: CameraSettings['mode']) => {
  const { t } = useTranslation();
  const [answers, setAnswers] = useState<PermissionStatuses>({});
  const isOpen = useRef(true);
  const isInSettings = useRef(false);
  const isForeground = useSelect(({ appInForeground }) => appInForeground);

  const request = async () => {
    const statuses = await askPermissions(mode === VIDEO ? [CAMERA, RECORD_AUDIO] : [CAMERA]);
    // The answer may come after unmounting; then neither state nor store is touched and no
    // settings are offered.
    if (!isOpen.current) return;
    setAnswers(statuses);
    // Null means that sound has not been decided yet; a choice already made is kept.
    if (mode === VIDEO && state().camera.audioMode === null) dispatch(Camera.setAudioMode(statuses[RECORD_AUDIO] === 'granted'));
    // No setting brings a device that is missing.
    if (!Object.values(statuses).some((status) => status === 'denied' || status === 'blocked')) return;
    isInSettings.current = await offerSettings(t('common:labels:cameraMicPermissions'), '', t, t('common:msg:cameraMicPermissions'));
  };

  const begin = useEffectEvent(() => void request());
  useEffect(() => begin(), [mode]);
  useEffect(() => {
    if (!isForeground || !isInSettings.current) return;
    // Cleared before asking, so that one visit to the settings leads to one new request.
    isInSettings.current = false;
    begin();
  }, [isForeground]);
  useEffect(() => {
    // Set again here because React's strict mode runs the cleanup and then the effect once more on
    // the same refs.
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return { camera: answers[CAMERA], microphone: answers[RECORD_AUDIO], request };
};
