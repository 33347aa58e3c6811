import { createSerial } from './serial';
import { subscription, type Subscription } from './subscription';

/**
 * What the app's pages in one browser tell each other: who has the session now, whether anybody has it, what it has alarmed for, left to
 * send, or forgotten.
 */
export type PageNews = 'session' | 'asked' | 'answered' | 'alarmed' | 'queued' | 'forgotten';

// A phone shows an app once.
export const tellPages = (news: PageNews) => {};
export const onPageNews = (news: PageNews, listener: () => void): Subscription => subscription(() => {});
/** Lets the next timer ring on time in a page that is out of sight, too. */
export const endTimerChain = async () => {};
/** Does such work strictly one after another, whichever of the pages has begun it. */
export const inTurn = createSerial();
/** Whether what lies on this device may be in use elsewhere. */
export const hasOtherPages = async () => false;
