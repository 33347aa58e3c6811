/** Push-to-talk buttons over Bluetooth. The app cannot reach any yet, so there is nothing to wait for. */
export const BluetoothManager = {
  async start(buttons: Record<string, unknown>) {},
  async startSync() {},
};
