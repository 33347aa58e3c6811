import { useMemo, useState } from 'react';
import type { ChatMedia } from './media';

/** What the films and sounds of a conversation share. */
export const useMedia = (openFile?: string) => {
  const [mediaPreview, onMediaPreview] = useState<string | null>(null);
  const [sound, setSound] = useState(true);
  return useMemo(
    (): ChatMedia => ({ mediaPreview, onMediaPreview, sound, onSound: () => setSound((current) => !current), openFile }),
    [mediaPreview, sound, openFile],
  );
};
