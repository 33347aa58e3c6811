import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatDate } from '../../core/dates';
import { flashMessage, flashRefusal } from '../../core/flashMessage';
import { failureText } from '../../data/transfers/failure';
import { i18n } from '../../i18n';
import { askPermissions } from '../../platform/askPermissions';
import { AudioRecorderModule, type AudioRecording } from '../../platform/audioRecorder';
import { CrashReporter } from '../../platform/crash';
import { Permissions, type PermissionStatus } from '../../platform/permissions';
import { state as store } from '../../store/access';
import { offerSettings } from '../offerSettings';
import { useTimer } from '../useTimer';
import { AudioRecorder, type MeterListener } from './AudioRecorder';
import { createHeld } from './held';

export type RecorderState = 'idle' | 'recording' | 'paused';

const digits = (text: string) => text.replace(/\D/g, '');

/** voice-20250305-140359 */
export const recordingName = (at = new Date()) => `voice-${digits(formatDate(at))}-${digits(at.toTimeString().slice(0, 8))}`;

export const heldClips = createHeld<AudioRecording>();

type Life = { isOpen: boolean; isBusy: boolean; isRecording: boolean; owner: string };

/** The screen has gone, and lets the microphone go once nothing else is being done with it. */
const leave = async (life: Life) => {
  if (life.isOpen || life.isBusy || !life.isRecording) return;
  life.isRecording = false;
  try {
    heldClips.keep(life.owner, await AudioRecorder.stopRecording(recordingName()));
  } catch (error) {
    flashRefusal(i18n.t('audioRecorder:error:failedToStop'), failureText(error));
    await AudioRecorder.terminate();
  }
};

/**
 * A voice recorder. When its screen goes the microphone is let go, and what was recorded is held for its owner.
 * Unless it is told to wait, it asks for the microphone as soon as it is shown.
 */
export const useAudioRecorder = ({ asksFirst = true } = {}) => {
  const { t } = useTranslation();
  const timer = useTimer();
  const [state, setState] = useState<RecorderState>('idle');
  const [microphonePermissions, setPermissions] = useState<PermissionStatus>();
  const life = useRef<Life>({ isOpen: true, isBusy: false, isRecording: false, owner: '' });

  /** One thing at a time: a second press would start a second recording, which nobody could end. */
  const once = async <T>(work: () => Promise<T>) => {
    const mine = life.current;
    if (mine.isBusy) return undefined;
    mine.isBusy = true;
    try {
      return await work();
    } finally {
      mine.isBusy = false;
      leave(mine).catch(CrashReporter.report);
    }
  };

  const requestPermission = async () => {
    const { [Permissions.RECORD_AUDIO]: status } = await askPermissions([Permissions.RECORD_AUDIO]);
    if (!life.current.isOpen) return status;
    setPermissions(status);
    const isRefused = status !== 'granted' && status !== 'unavailable';
    if (isRefused) offerSettings(t('audioRecorder:msg:micPermissionsNotGranted'), '', t, t('audioRecorder:msg:micPermissionsRequest'));
    return status;
  };

  const start = (onMeter?: MeterListener) =>
    once(async () => {
      const mine = life.current;
      // Its screen has gone while the user was still being asked, or the second tap of a hurried hand was answered late.
      if (!mine.isOpen || mine.isRecording) return;
      mine.owner = store().me;
      await AudioRecorder.startRecording({ onMeter });
      // The screen has gone while the system was still asking.
      if (!mine.isOpen) return AudioRecorder.terminate();
      mine.isRecording = true;
      timer.start();
      setState('recording');
    });

  const complete = (name: string) =>
    once(async () => {
      const mine = life.current;
      const recording = await AudioRecorder.stopRecording(name);
      mine.isRecording = false;
      if (!mine.isOpen) return heldClips.keep(mine.owner, recording);
      timer.stop();
      setState('idle');
      return recording;
    });

  const pause = async () => {
    await AudioRecorder.pauseRecording();
    timer.pause();
    setState('paused');
  };
  const resume = async () => {
    await AudioRecorder.resumeRecording();
    timer.resume();
    setState('recording');
  };
  const togglePause = () => {
    if (state === 'idle') return;
    const isRecording = state === 'recording';
    once(isRecording ? pause : resume).catch((error) => {
      CrashReporter.report(error);
      // A call that goes on keeps the microphone.
      flashMessage(t(isRecording ? 'audioRecorder:error:failedToPause' : 'audioRecorder:error:failedToResume'));
    });
  };

  const deleteRecording = () =>
    once(async () => {
      timer.stop();
      await AudioRecorder.terminate();
      life.current.isRecording = false;
      setState('idle');
    });

  const begin = useEffectEvent(() => {
    if (asksFirst) void requestPermission();
  });
  const interrupt = useEffectEvent(() => {
    if (!life.current.isRecording) return;
    timer.pause();
    setState('paused');
  });
  useEffect(() => {
    const mine = life.current;
    begin();
    const interruptions = AudioRecorderModule.addListener('AudioRecorderPaused', () => interrupt());
    return () => {
      interruptions.remove();
      mine.isOpen = false;
      leave(mine).catch(CrashReporter.report);
    };
  }, []);

  return { state, time: timer.formatted, microphonePermissions, requestPermission, start, togglePause, complete, deleteRecording };
};
