import { useEffect, useState } from 'react';
import { noop } from '../../core/utils';
import { AbortableError } from '../../data/transfers/download';
import type { DownloadHandle } from '../../data/transfers/downloadService';
import { failureText } from '../../data/transfers/failure';
import { downloadObject } from '../../data/transfers/objectFiles';
import { untilAnswered } from '../../net/question';
import { isRefusal, RequestError } from '../../net/request';
import { useSelect } from '../../store/hooks';

type Stored<T> = {
  /** Nothing until it is there. */
  file?: T;
  /** Why it cannot be had, in words. */
  failure?: string;
  /** Given while nobody has answered. It is fetched as soon as there is a connection, and with this at once. */
  retry?: () => void;
};

/** The file of an object, which comes to this device first. What it is opened and closed with has to stay the same. */
export const useStoredFile = <T>(jid: string, open: (path: string) => Promise<T>, close: (file: T) => void = noop): Stored<T> => {
  const object = useSelect(({ objects }) => objects.get(jid));
  const [stored, store] = useState<Stored<T>>({});
  const [presses, setPresses] = useState(0);
  const { name, uri } = object ?? {};
  useEffect(() => {
    if (name === undefined || !uri) return;
    let opened: T | undefined;
    let isOver = false;
    let transfer: DownloadHandle | undefined;
    const fetch = async () => {
      const download = downloadObject({ jid, name, uri }, { onComplete: open });
      transfer = download;
      try {
        return await download;
      } catch (error) {
        const isUnanswered = error instanceof RequestError && !isRefusal(error);
        const retry = isUnanswered ? () => setPresses((count) => count + 1) : undefined;
        if (!isOver && !(error instanceof AbortableError)) store({ failure: failureText(error), retry });
        throw error;
      }
    };
    untilAnswered(fetch, () => !isOver).then((file) => {
      opened = file;
      if (isOver) close(file);
      else store({ file });
    }, noop);
    return () => {
      isOver = true;
      void transfer?.abort();
      if (opened !== undefined) close(opened);
      store({});
    };
  }, [jid, name, uri, open, close, presses]);
  return stored;
};
