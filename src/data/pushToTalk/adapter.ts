import type { Thunk } from '../../store/access';
import { setEnabledState } from './slice';
import type { PttListeners, PttVendor } from './vendors';

type SetUp = { account: { user: string; password: string }; vendor: PttVendor; listeners: PttListeners };

/** The app's one push-to-talk client. Every call is welcome at any time, also when nothing is configured. */
class PttClient {
  private setUp?: SetUp;
  private channel?: string;
  private isOpen = false;

  init(user: string, password: string, vendor: PttVendor, { SESSION_EVENT, CHANNEL_EVENT }: PttListeners, enabled: boolean) {
    this.drop();
    // A service that has been replaced may still report: that must not change what is shown of the new one.
    const isCurrent = () => this.setUp === setUp;
    const listeners: PttListeners = {
      SESSION_EVENT: (event) => isCurrent() && SESSION_EVENT(event),
      CHANNEL_EVENT: (event) => isCurrent() && CHANNEL_EVENT(event),
    };
    const setUp: SetUp = { account: { user, password }, vendor, listeners };
    this.setUp = setUp;
    if (enabled) this.enable();
  }

  setChannel = (jid: string) => {
    this.channel = jid;
    if (this.isOpen) this.setUp?.vendor.setChannel(jid);
  };

  // Arrow functions, because the talk button passes them on without their object.
  start = () => {
    if (this.isOpen) this.setUp?.vendor.talk();
  };
  stop = () => {
    if (this.isOpen) this.setUp?.vendor.release();
  };

  enable() {
    if (!this.setUp || this.isOpen) return;
    const { vendor, account, listeners } = this.setUp;
    this.isOpen = true;
    vendor.open(account, listeners);
    if (this.channel) vendor.setChannel(this.channel);
  }

  disable() {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.setUp?.vendor.close();
  }

  reconnect() {
    if (!this.isOpen) return;
    this.disable();
    this.enable();
  }

  terminate = async () => {
    this.drop();
    this.channel = undefined;
  };

  private drop() {
    const { setUp, isOpen } = this;
    this.setUp = undefined;
    this.isOpen = false;
    if (isOpen) setUp?.vendor.close();
  }
}

export const PttAdapter = new PttClient();

export const removeConfiguration = (): Thunk => (dispatch) => {
  dispatch({ type: 'PTT_REMOVE_CONFIGURATION' });
  void PttAdapter.terminate();
};

export const toggleEnabled = (): Thunk => (dispatch, getState) => {
  const { enabled } = getState().pushToTalk;
  dispatch(setEnabledState(!enabled));
  if (enabled) PttAdapter.disable();
  else PttAdapter.enable();
};
