import { createListeners } from '../../../src/platform/subscription';

/** A question of the system above the app. It goes with the app's screen, and then nobody ever answers it. */
export interface Dialog {
  title: string;
  text: string;
  buttons: { text: string; press: () => void }[];
  /** The back key, or a touch beside it; absent where a button has to answer. */
  leave?: () => void;
}

/** A window of another app that this one has opened. */
export interface Visit {
  action: string;
  data?: string;
  type?: string;
  flags?: number;
  extra?: Record<string, unknown>;
  /** What was chosen there; nothing when it was just left. */
  finish: (result?: unknown) => void;
}

/** The app's screen, as Android knows it: an app can run without one. */
export const createActivity = () => {
  const changes = createListeners<void>();
  let state: 'none' | 'seen' | 'hidden' = 'none';
  let dialogs: Dialog[] = [];
  let visit: Visit | undefined;
  const change = (next: typeof state) => {
    if (next === state) return;
    state = next;
    changes.emit();
  };
  return {
    changes,
    exists: () => state !== 'none',
    isSeen: () => state === 'seen',
    show: () => change('seen'),
    hide: () => change('hidden'),
    destroy() {
      dialogs = [];
      visit = undefined;
      change('none');
    },

    /** The one on top is the last. */
    dialogs: () => dialogs,
    ask: (dialog: Dialog) => void dialogs.push(dialog),
    close: (dialog: Dialog) => void (dialogs = dialogs.filter((other) => other !== dialog)),

    visit: () => visit,
    /** The result comes when the app is seen again, and never when its screen has gone meanwhile. */
    goTo: (intent: Omit<Visit, 'finish'>) =>
      new Promise<unknown>((resolve) => {
        visit = {
          ...intent,
          finish(result) {
            visit = undefined;
            change('seen');
            resolve(result);
          },
        };
        change('hidden');
      }),
  };
};
export type Activity = ReturnType<typeof createActivity>;
