/** Whether the screen stays on while the app is open. Nobody can choose that yet, so the system's own rule holds. */
export const ScreenAwakeManager = {
  async init() {},
};
