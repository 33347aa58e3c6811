/*
 * Keeps the current video configuration in the store, or null while there is none. Setting
 * replaces the former value whole; removing it and clearing the state both return to START.
 */
import { slice } from '../../store/slice';

type VideoConfiguration = { integration: string | number; type: string };
type VideoAction =
  { type: 'VIDEO_STREAM/SET_CONFIGURATION'; configuration: VideoConfiguration } | { type: 'VIDEO_STREAM/REMOVE_CONFIGURATION' };
type VideoStream = { configuration: VideoConfiguration | null };

const START: VideoStream = { configuration: null };

/** Video is offered only while there is a configuration. */
export const videoStream = slice<VideoStream, VideoAction>(START, {
  'VIDEO_STREAM/SET_CONFIGURATION': (_, { configuration }) => ({ configuration }),
  'VIDEO_STREAM/REMOVE_CONFIGURATION': () => START,
  CLEAR_STATE: () => START,
});

/**
 * Checks the record against VideoAction yet returns its own narrower type, so each creator keeps
 * its literal type name.
 */
const action = <A extends VideoAction>(record: A) => record;

export const setConfiguration = (configuration: VideoConfiguration) => action({ type: 'VIDEO_STREAM/SET_CONFIGURATION', configuration });
export const removeConfiguration = () => action({ type: 'VIDEO_STREAM/REMOVE_CONFIGURATION' });
