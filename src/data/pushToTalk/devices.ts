import type { AudioConfig } from '../../platform/audioTypes';
import type { PttButtonConfig } from '../../platform/bluetoothTypes';
import { slice } from '../../store/slice';

type Buttons = Record<string, PttButtonConfig>;
type DeviceAction =
  | { type: 'SET_AUDIO_CONFIG'; config: Partial<AudioConfig> }
  | { type: 'SET_PTT_BUTTONS'; buttons: Buttons }
  | { type: 'ADD_PTT_BUTTON'; button: PttButtonConfig };

const empty = () => ({});

/** What this account has chosen to hear and speak with, and how loud; the phone has its own start for the rest. */
export const audioConfig = slice<Partial<AudioConfig>, DeviceAction>(
  {},
  { SET_AUDIO_CONFIG: (_, { config }) => config, CLEAR_STATE: empty },
);

/** Address → a button with which this account can talk. */
export const pttButtons = slice<Buttons, DeviceAction>(
  {},
  {
    SET_PTT_BUTTONS: (_, { buttons }) => buttons,
    ADD_PTT_BUTTON: (current, { button }) => ({ ...current, [button.DEVICE_ADDRESS]: button }),
    CLEAR_STATE: empty,
  },
);

export const setAudioConfig = (config: Partial<AudioConfig>): DeviceAction => ({ type: 'SET_AUDIO_CONFIG', config });
export const setPttButtons = (buttons: Buttons): DeviceAction => ({ type: 'SET_PTT_BUTTONS', buttons });
export const addPttButton = (button: PttButtonConfig): DeviceAction => ({ type: 'ADD_PTT_BUTTON', button });
