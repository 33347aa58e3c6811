import { useEffect, useState } from 'react';
import { noop } from '../../core/utils';
import { AbortableError } from '../../data/transfers/download';
import { failureText } from '../../data/transfers/failure';
import { downloadObject } from '../../data/transfers/objectFiles';
import { useSelect } from '../../store/hooks';

type Stored<T> = {
  /** Nothing until it is there. */
  file?: T;
  /** Why it cannot be had, in words. */
  failure?: string;
};

/** The file of an object, which comes to this device first. What it is opened and closed with has to stay the same. */
export const useStoredFile = <T>(jid: string, open: (path: string) => Promise<T>, close: (file: T) => void = noop): Stored<T> => {
  const object = useSelect(({ objects }) => objects.get(jid));
  const [stored, store] = useState<Stored<T>>({});
  const { name, uri } = object ?? {};
  useEffect(() => {
    if (name === undefined || !uri) return;
    let opened: T | undefined;
    let isOver = false;
    const transfer = downloadObject({ jid, name, uri }, { onComplete: open });
    transfer.then(
      (file) => {
        opened = file;
        if (isOver) close(file);
        else store({ file });
      },
      (error) => isOver || error instanceof AbortableError || store({ failure: failureText(error) }),
    );
    return () => {
      isOver = true;
      void transfer.abort();
      if (opened !== undefined) close(opened);
      store({});
    };
  }, [jid, name, uri, open, close]);
  return stored;
};
