import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { Dimensions } from 'react-native';
import { noop } from '../../core/utils';
import { noteOpened } from '../../data/files/actions';
import type { ObjectRecord } from '../../data/files/types';
import type { PlayerHandle } from '../../platform/player';
import { dispatch } from '../../store/access';

/** One film or sound of the conversation plays at a time, and all of them are loud or mute together. */
export type ChatMedia = {
  /** The message whose film or sound plays. */
  mediaPreview: string | null;
  onMediaPreview: (id: string | null) => void;
  sound: boolean;
  onSound: () => void;
  /** The file that is on its way to the screen. */
  openFile?: string;
};
export const MediaContext = createContext<ChatMedia>({ mediaPreview: null, onMediaPreview: noop, sound: true, onSound: noop });

/** The widest that an attachment gets. */
export const mediaWidth = () => {
  const { width } = Dimensions.get('window');
  return width > 350 ? 300 : width - 50;
};

/** The player of one message. It is there only after the first press: nothing is fetched before. */
export const usePlayback = (id: string, file?: ObjectRecord) => {
  const { mediaPreview, onMediaPreview, sound, onSound } = useContext(MediaContext);
  const player = useRef<PlayerHandle>(null);
  /** How often it has been loaded: one that has failed is made anew. */
  const [load, setLoad] = useState(0);
  const [hasFailed, setFailed] = useState(false);
  const [isPlaying, setPlaying] = useState(false);
  const [duration, setDuration] = useState<number>();
  const [position, setPosition] = useState(0);

  const isChosen = mediaPreview === id;
  useEffect(() => {
    if (isChosen) player.current?.resume();
    else player.current?.pause();
  }, [isChosen]);

  /** It has come only after a failure: nobody may be listening any more, so it waits for a press. */
  const isLate = useRef(false);
  const play = () => {
    onMediaPreview(id);
    // After its end it is still the chosen one.
    player.current?.resume();
  };
  const start = () => {
    isLate.current = false;
    if (file) dispatch(noteOpened(file));
    setFailed(false);
    setLoad(load + 1);
  };
  return {
    load,
    hasFailed,
    isPlaying,
    isLoaded: duration !== undefined,
    duration: duration || 1,
    position,
    sound,
    onSound,
    autoplay: () => isLate.current || play(),
    stop: () => onMediaPreview(null),
    toggle: () => {
      if (!load || hasFailed) start();
      else if (isPlaying) onMediaPreview(null);
      else play();
    },
    seek: (seconds: number) => {
      player.current?.seek(seconds);
      setPosition(seconds);
    },
    setDuration: (seconds: number) => {
      setFailed(false);
      setDuration(seconds);
    },
    /** Of the player. */
    properties: {
      ref: player,
      paused: true,
      controls: false,
      sound,
      onProgress: setPosition,
      onPlaybackStateChange: (state: { isPlaying: boolean }) => setPlaying(state.isPlaying),
      onError: () => {
        isLate.current = true;
        setFailed(true);
        setPlaying(false);
        setDuration(undefined);
      },
    },
  };
};
export type Playback = ReturnType<typeof usePlayback>;
