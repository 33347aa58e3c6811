import { flashMessage } from '../core/flashMessage';
import type { ReportFile } from '../data/reports/slices';
import { failureText } from '../data/transfers/failure';
import { i18n } from '../i18n';
import { isRefusal, RequestError } from '../net/request';
import { pictureText } from './pictures';

/** Hands a report's pictures to its page. The page names the function that gets each. */
export class PagePictures {
  private readonly known = new Map<string, { text?: string; uri?: string | null }>();
  /** Those that did not come, and which function waits for each. */
  private readonly missing = new Map<string, string>();
  private readonly picked = new Set<string>();

  constructor(
    private readonly find: (uid: string) => ReportFile | undefined,
    private readonly answer: (callback: string, text: string) => void,
  ) {}

  async fetch(uid: string, callback: string) {
    const file = this.find(uid);
    const known = this.known.get(uid);
    if (known && !known.text) return;
    if (known?.text && (!file?.uri || file.uri === known.uri)) return this.answer(callback, known.text);
    if (!file) return;
    this.missing.delete(uid);
    this.known.set(uid, {});
    try {
      const text = await pictureText(file);
      this.known.set(uid, { text, uri: file.uri });
      this.answer(callback, text);
    } catch (error) {
      this.known.delete(uid);
      // Without an answer nothing is wrong with the picture: it belongs to the report, and shows later.
      const isLate = error instanceof RequestError && !isRefusal(error);
      // Whoever has just picked it would take the notice for a failure to add it.
      const isTold = this.missing.size > 0 || (isLate && this.picked.has(uid));
      if (!isTold) flashMessage(isLate ? failureText(error) : i18n.t('mobile:attachmentUnavailable'));
      this.missing.set(uid, callback);
    }
  }

  fetchMissing() {
    const missing = [...this.missing];
    this.missing.clear();
    for (const [uid, callback] of missing) void this.fetch(uid, callback);
  }

  /** Another picture has its name now. */
  pick(uid: string) {
    this.known.delete(uid);
    this.picked.add(uid);
  }
}
