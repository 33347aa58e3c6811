import { i18n } from '../i18n';
import { alarm } from './alarm';
import { pulse } from './haptics';
import { showNotification, withdrawNotification } from './notifier';
import { createListeners, subscription } from './subscription';
import { playTone } from './tone';
import type { Tone } from './toneTypes';

export interface BuiltNotification {
  id: number;
  channel: string;
  title: string;
  text: string;
  ended: () => void;
}

/** It stands until somebody has answered, also when the app was started anew meanwhile. */
export const EMERGENCY_NOTIFICATION = 99;
const contentId = 1;
const signOfLifeId = 2;
const alertMs = 10_000;

/** Who needs the alarm: the end of one must not silence the other. */
const alarming = new Set<'emergency' | 'sign of life'>();
let vibrates = true;
/** Which of the two tells about each push-to-talk event. */
let tones: Partial<Record<Tone, number>> = {};
const [SOUND, VIBRATION] = [1, 2];
const alerts = new Map<BuiltNotification, ReturnType<typeof setTimeout>>();

const soundAsNeeded = () => (alarming.size || alerts.size ? alarm.start(vibrates) : alarm.stop());

const endAlert = (notification: BuiltNotification) => {
  clearTimeout(alerts.get(notification));
  if (!alerts.delete(notification)) return;
  soundAsNeeded();
  notification.ended();
};

/** The app's notifications, its emergency alarm and its haptic pulses. */
export class NotificationService {
  create(id: number, channel: string, title: string, text: string) {
    const ended = createListeners<void>();
    return {
      addListener: (name: 'ended', listener: () => void) => (name === 'ended' ? ended.add(listener) : subscription(() => {})),
      build: (): BuiltNotification => ({ id, channel, title, text, ended: () => ended.emit() }),
    };
  }

  /** Shows the notification and sounds its alert; "ended" follows when the alert is over. */
  notify(notification: BuiltNotification) {
    showNotification({ ...notification, sound: false, vibrate: false });
    clearTimeout(alerts.get(notification));
    alerts.set(notification, setTimeout(endAlert, alertMs, notification));
    soundAsNeeded();
  }

  /** New content. Who has the app open sees it there, and feels it. */
  createLegacy(id: number, sound: boolean, vibrate: boolean, inBackground: boolean) {
    if (inBackground) showNotification({ id, channel: 'content', title: 'Quelmira', text: i18n.t('mobile:newContent'), sound, vibrate });
    else if (vibrate) pulse();
  }

  /** For whoever does not look at the app. It takes the place of the one for new content, and goes as that does. */
  tellOutOfSight(text: string) {
    return showNotification({ id: contentId, channel: 'content', title: 'Quelmira', text, sound: true, vibrate: true });
  }

  startEmergencyAlarm() {
    alarming.add('emergency');
    soundAsNeeded();
  }

  /** A lone worker has to answer, with the app open too. Whoever is overdue hears the alarm. */
  askForSignOfLife(isOverdue: boolean) {
    const text = i18n.t(isOverdue ? 'mobile:loneWorkerRespOverdue' : 'mobile:loneWorkerRespRequired');
    showNotification({
      id: signOfLifeId,
      channel: 'loneWorker',
      title: i18n.t('mobile:loneWorker'),
      text,
      sound: !isOverdue,
      vibrate: !isOverdue,
    });
    if (isOverdue) alarming.add('sign of life');
    else alarming.delete('sign of life');
    soundAsNeeded();
  }

  endSignOfLife() {
    withdrawNotification(signOfLifeId);
    alarming.delete('sign of life');
    soundAsNeeded();
  }

  setNativeConfiguration(config: { vibrate?: boolean; categories?: Partial<Record<Tone, number>> }) {
    vibrates = config.vibrate !== false;
    tones = config.categories ?? {};
  }

  /** Somebody begins or ends to talk. */
  signal(tone: Tone) {
    const wanted = tones[tone] ?? 0;
    if (wanted & SOUND) playTone(tone);
    if (wanted & VIBRATION) pulse();
  }

  clearContentNotification() {
    withdrawNotification(contentId);
  }

  createVibration(pattern: 'impactHeavy') {
    pulse();
  }
}

export const NotifyModule = {
  cancelEmergencyAlarm() {
    alarming.delete('emergency');
    [...alerts.keys()].forEach(endAlert);
    withdrawNotification(EMERGENCY_NOTIFICATION);
    soundAsNeeded();
  },
};
