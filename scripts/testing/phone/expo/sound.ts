/*
 * Plays and records without any real audio, but with the events and files that go with it. Players
 * report their state through emitExpo, while a recorder goes from prepared to recording to stopped
 * and leaves a file in the cache. The recorders are held in one set, through which a change of the
 * activity reaches them.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { randomUUID } from 'node:crypto';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

const SILENCE = -160;
const LENGTH = 2;

/** Players that make no sound, and a recorder that hears none. */
export const sound = ({ device, activity, emitExpo }: App): Record<string, StandIn> => {
  class AudioPlayer {
    play() {
      // The end is reported from within play, so a sound takes no time.
      emitExpo(this, 'playbackStatusUpdate', { didJustFinish: true });
    }
    pause() {}
    remove() {}
  }

  const recorders = new Set<AudioRecorder>();
  const needMicrophone = () => {
    if (device.grants.get('android.permission.RECORD_AUDIO') !== 'granted')
      throw new Error('Recording not allowed. Enable the RECORD_AUDIO permission.');
  };
  class AudioRecorder {
    uri = '';
    isRecording = false;
    isPrepared = false;
    /**
     * Stays true during a pause, unlike isRecording. It tells stop whether there is a recording to
     * hand over, and the activity's listener which recorders to touch.
     */
    hasBegun = false;
    constructor(private readonly options: { extension: string }) {
      recorders.add(this);
    }
    prepareToRecordAsync() {
      needMicrophone();
      if (this.isPrepared) throw new Error('AudioRecorder has already been prepared.');
      mkdirSync(new URL('Audio', device.caches), { recursive: true });
      this.uri = `${device.caches}Audio/recording-${randomUUID()}${this.options.extension}`;
      writeFileSync(new URL(this.uri), '');
      this.isPrepared = true;
    }
    record() {
      needMicrophone();
      // A recorder that is not prepared is left as it is, without an error.
      if (!this.isPrepared) return;
      this.isRecording = true;
      this.hasBegun = true;
    }
    pause() {
      this.isRecording = false;
    }
    getStatus() {
      const { isPrepared: canRecord, isRecording, uri: url } = this;
      // Spreading false adds nothing, so metering is there only while it records.
      return { canRecord, isRecording, durationMillis: 0, url, ...(isRecording && { metering: SILENCE }) };
    }
    stop() {
      // Read before the reset, which clears hasBegun. A recorder that was prepared but never began
      // keeps its empty file and returns no url. The next recording needs prepareToRecordAsync
      // again, which picks a new file name.
      const { uri, hasBegun } = this;
      Object.assign(this, { isPrepared: false, isRecording: false, hasBegun: false });
      if (hasBegun) writeFileSync(new URL(uri), Buffer.alloc(2000));
      return { canRecord: false, isRecording: false, durationMillis: 1000, ...(hasBegun && { url: uri }) };
    }
  }
  // The system pauses what is recorded while the app is out of sight, and begins it again by itself.
  activity.changes.add(() => {
    // Recorders that are merely prepared or already stopped stay untouched, since hasBegun is
    // false for them.
    for (const recorder of recorders) if (recorder.hasBegun) recorder.isRecording = activity.isSeen();
  });

  class VideoPlayer {
    playing = false;
    muted = false;
    currentTime = 0;
    constructor() {
      emitExpo(this, 'statusChange', { status: 'readyToPlay' });
      emitExpo(this, 'sourceLoad', { duration: LENGTH, availableVideoTracks: [], availableAudioTracks: [] });
    }
    /**
     * Only a real change sends an event, so a second play sends none. The field is set first, so a
     * listener that reads playing finds the new value.
     */
    private turn(isPlaying: boolean) {
      if (this.playing === isPlaying) return;
      this.playing = isPlaying;
      emitExpo(this, 'playingChange', { isPlaying });
    }
    play() {
      this.turn(true);
    }
    pause() {
      this.turn(false);
    }
  }
  return { ExpoAudio: { AudioPlayer, AudioRecorder }, ExpoVideo: { VideoPlayer } };
};
