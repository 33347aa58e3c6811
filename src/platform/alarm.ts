import { Background } from './background';

let isOn = false;

/** The alarm sounds until it is stopped; starting it twice changes nothing. It is as loud as the phone's alarms, also where music is muted. */
export const alarm = {
  start(vibrate: boolean) {
    if (isOn) return;
    isOn = true;
    Background.startAlarm(vibrate);
  },
  stop() {
    isOn = false;
    Background.stopAlarm();
  },
};
