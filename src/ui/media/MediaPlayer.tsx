/*
 * Shows a film or sound that useStoredFile has brought to this device, with a spinner until there
 * is a url or a failure. MediaPlayer picks what to show from the url, the failure and the retry it
 * gets from that hook, and fills in missing callbacks with noop. Playing then wraps the Player,
 * passes its events on to the caller and keeps what it needs to explain a broken or pictureless
 * film. Both a failed load and a failed playback end in Failure, which puts the message up and
 * calls onError.
 */
import { useEffect, useEffectEvent, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import { noop } from '../../core/utils';
import { MediaMimeTypes } from '../../data/files/mediaTypes';
import { Files } from '../../platform/files';
import { Player, type LoadReport, type PlayerHandle } from '../../platform/player';
import { useSelect } from '../../store/hooks';
import { Progress } from '../Progress';
import { Spinner } from '../Spinner';
import { absMiddle, cover } from '../styles';
import { useStoredFile } from './useStoredFile';
import { ViewerNotification } from './ViewerNotification';

type Properties = {
  ref?: Ref<PlayerHandle>;
  /** Of the object. */
  jid: string;
  paused?: boolean;
  sound?: boolean;
  /** The system's own buttons. */
  controls?: boolean;
  onLoad?: (report: LoadReport) => void;
  onPlaybackStateChange?: (state: { isPlaying: boolean }) => void;
  onReadyForDisplay?: (ready: true) => void;
  onProgress?: (seconds: number) => void;
  /** It cannot be loaded or played, and says so itself. */
  onError?: () => void;
};

/**
 * Required, since Playing calls these callbacks without checking them; MediaPlayer has put noop
 * where the caller gave none.
 */
type PlayingProperties = Required<Omit<Properties, 'ref' | 'jid'>> & { ref?: Ref<PlayerHandle>; url: string; isVideo: boolean };

const Playing = ({ ref, url, isVideo, paused, sound, controls, ...on }: PlayingProperties) => {
  const { t } = useTranslation();
  // Nothing here sets these three back after a failure or a first picture. MediaPlayer uses the
  // url as key, so another file mounts a new Playing that starts with all of them false.
  const [hasFailed, setFailed] = useState(false);
  const [hasPicture, setHasPicture] = useState(false);
  const [isUnderWay, setUnderWay] = useState(false);
  const ready = () => {
    setHasPicture(true);
    on.onReadyForDisplay(true);
  };
  // A film whose time runs while no picture has been reported gets the warning. At 0 seconds
  // nothing is under way yet, so a film that is still starting is not blamed.
  const progress = (seconds: number) => {
    setUnderWay(seconds > 0);
    on.onProgress(seconds);
  };
  return (
    <>
      <Player
        ref={ref}
        url={url}
        paused={paused}
        controls={controls}
        muted={!sound}
        onLoad={on.onLoad}
        onPlaybackStateChange={on.onPlaybackStateChange}
        onReadyForDisplay={ready}
        onProgress={progress}
        onError={() => setFailed(true)}
        style={cover}
      />
      {hasFailed && <Failure isVideo={isVideo} controls={controls} onShown={on.onError} />}
      {!hasFailed && isVideo && isUnderWay && !hasPicture && (
        <ViewerNotification
          severity="warning"
          title={t('common:nouns:note')}
          message={t('video:error:video')}
          style={controls ? styles.onTop : styles.aboveSlider}
        />
      )}
    </>
  );
};

type FailureProperties = { isVideo: boolean; controls: boolean; reason?: string; onShown: () => void };

/**
 * The reason is there when the file could not be fetched; Playing gives none, and filter then
 * drops it so that no empty second line is left.
 */
const Failure = ({ isVideo, controls, reason, onShown }: FailureProperties) => {
  const { t } = useTranslation();
  const tell = useEffectEvent(onShown);
  // Runs once when the message mounts, so onShown is told once per Failure and not at each render.
  // The effect event still reaches the latest onShown, and void keeps its result from being taken
  // for a cleanup.
  useEffect(() => void tell(), []);
  const message = [t(isVideo ? 'video:error:display' : 'audio:error:play'), reason].filter(Boolean).join('\n');
  const style = isVideo || controls ? undefined : styles.inStrip;
  return <ViewerNotification severity="error" title={t('common:labels:error')} message={message} style={style} />;
};

/** Plays a stored film or sound, once it has come to this device. */
export const MediaPlayer = ({ ref, jid, paused = false, sound = true, controls = true, ...on }: Properties) => {
  // With a retry and controls the Progress stands in for Failure, so onError is not called then.
  // Without controls the same failure is shown in words and reported through onError.
  const { file: url, failure, retry } = useStoredFile(jid, Files.toUrl, Files.releaseUrl);
  const isVideo = useSelect(({ objects }) => MediaMimeTypes.VIDEO.has(objects.get(jid)?.type));
  const { onLoad = noop, onPlaybackStateChange = noop, onReadyForDisplay = noop, onProgress = noop, onError = noop } = on;
  const handlers = { onLoad, onPlaybackStateChange, onReadyForDisplay, onProgress, onError };
  return (
    <View style={styles.area}>
      {url && <Playing ref={ref} key={url} url={url} isVideo={isVideo} paused={paused} sound={sound} controls={controls} {...handlers} />}
      {/* A conversation has no room for it, and a button of its own. */}
      {retry && controls && <Progress failed onRetry={retry} />}
      {failure && !(retry && controls) && <Failure isVideo={isVideo} controls={controls} reason={failure} onShown={onError} />}
      {!url && !failure && (
        <View style={[cover, absMiddle]}>
          <Spinner color={QM_LIGHT_GREEN} />
        </View>
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  area: { flex: 1, overflow: 'hidden' },
  // What plays can still be paused: the system's buttons lie at the lower end, those of the chat above their slider.
  onTop: { top: 8, bottom: 'auto' },
  aboveSlider: { bottom: 52 },
  // A sound of the conversation has only a strip, which grows with what it says.
  inStrip: { position: 'relative', bottom: 0, marginVertical: 4 },
});
