import { mkdirSync, mkdtempSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { createListeners } from '../../../src/platform/subscription';

export type Grant = 'granted' | 'denied' | 'never_ask_again';

export interface SharedDocument {
  name: string;
  path: string;
  type: string;
  /** As its app tells it. One that streams what it keeps says 0. */
  size: number;
}

export interface ShownNotification {
  title: string;
  text: string;
  channel?: string;
}

/** What a phone is and keeps, whether the app runs or not. A test plays the rest of the world by changing it. */
export const createDevice = () => {
  const home = mkdtempSync(join(tmpdir(), 'phone-'));
  const folder = (name: string) => {
    mkdirSync(join(home, name));
    return `${pathToFileURL(join(home, name)).href}/`;
  };
  mkdirSync(join(home, 'shared'));
  const shared = new Map<string, SharedDocument>();
  const network = createListeners<void>();
  const grants = new Map<string, Grant>();

  return {
    home,
    documents: folder('files'),
    caches: folder('cache'),
    secrets: new Map<string, string>(),
    cookies: new Map<string, Map<string, string>>(),
    /** The key with which each database began. */
    databaseKeys: new Map<string, string>(),
    /** What other apps keep, by the addresses that they give for it. */
    shared,
    /** Puts a document where other apps find it, too, and gives its address. */
    share(name: string, content: string | Uint8Array, { type = 'text/plain', isStreamed = false } = {}) {
      const path = join(home, 'shared', name);
      writeFileSync(path, content);
      const address = `content://documents/${encodeURIComponent(name)}`;
      shared.set(address, { name, path, type, size: isStreamed ? 0 : statSync(path).size });
      return address;
    },
    /** The link that opens the app. */
    link: null as string | null,
    clipboard: '',
    /** Who keeps the screen on. */
    wakeLocks: new Set<string>(),
    toasts: [] as string[],
    notifications: new Map<string, ShownNotification>(),
    language: 'en-US',
    /** How the app has set the direction of its texts: the system keeps it. */
    direction: { allowsRtl: true, forcesRtl: false },
    isRightToLeft(): boolean {
      // As I18nUtil.kt decides.
      const { forcesRtl, allowsRtl } = this.direction;
      return forcesRtl || (allowsRtl && this.language.startsWith('ar'));
    },
    window: { width: 412, height: 915, scale: 2.625 },
    turns: createListeners<void>(),
    turn() {
      const { width, height } = this.window;
      Object.assign(this.window, { width: height, height: width });
      this.turns.emit();
    },
    /** What the system's bars cover. */
    insets: { top: 24, right: 0, bottom: 16, left: 0 },
    /** The alarm of the app's own module sounds. */
    isAlarming: false,
    /** Until somebody ends it. */
    isVibrating: false,
    /** How often somebody has felt a pulse in the hand, or heard of a notification. */
    notices: 0,
    isInCall: false,
    bluetooth: {
      state: 'on' as 'on' | 'off' | 'turning_on' | 'turning_off',
      changes: createListeners<void>(),
      turn(state: 'on' | 'off' | 'turning_on' | 'turning_off') {
        this.state = state;
        this.changes.emit();
      },
      /** The app has looked whether it is on. */
      isAsked: false,
      /** What answers when somebody looks for devices. */
      near: [] as string[],
    },
    /** A test can let it take its time. */
    cameraOpens: Promise.resolve(),
    moves: createListeners<void>(),
    /** Who has asked to be told of each position; the system keeps them when the app has ended. */
    positionTasks: new Set<string>(),
    position: { latitude: 53.54, longitude: 9.97, accuracy: 5 },
    move(latitude: number, longitude: number) {
      Object.assign(this.position, { latitude, longitude });
      this.moves.emit();
    },
    /** No room is left for anything. */
    isFull: false,
    /** For a larger file there is none, while the app can still note something down. */
    largestFile: Infinity,

    /** Which replies the line breaks off right behind their headers. */
    breaksOff: (_url: string) => false,
    isOnline: true,
    network,
    setOnline(online: boolean) {
      this.isOnline = online;
      network.emit();
    },

    /** The app may use as much of the battery as it likes. */
    isUnrestricted: false,
    grants,
    /** What the person does not allow, though the app asks. */
    refuses: new Set<string>(),
    /** The system's question. Who has refused twice is not asked again. */
    ask(permission: string): Grant {
      const known = grants.get(permission);
      const refused = known === 'denied' ? 'never_ask_again' : 'denied';
      const answer = known === 'granted' || known === 'never_ask_again' ? known : this.refuses.has(permission) ? refused : 'granted';
      grants.set(permission, answer);
      return answer;
    },
  };
};
export type Device = ReturnType<typeof createDevice>;
