import { createRecorderEvents, METER_MS, SILENCE, type AudioRecording } from './audioRecorderTypes';
import { holdPage } from './browserPage';
import { Files } from './files';
import { wavHeader } from './wav';
import { getUserMedia, stopStream } from './webrtc';

export type { AudioRecording } from './audioRecorderTypes';

/** Voices need no more samples in a second, so of what the device gives only each so many become one. */
const ENOUGH = 16_000;
const stepOf = (rate: number) => Math.max(1, Math.floor(rate / ENOUGH));

/** Runs beside the page, so that no sample is lost while that works, and hands the sound over in pieces. */
const tapFor = (rate: number) => `
  registerProcessor('tap', class extends AudioWorkletProcessor {
    constructor() {
      super();
      this.piece = new Int16Array(${Math.round(((rate / stepOf(rate)) * METER_MS) / 1000)});
      this.length = this.sum = this.count = 0;
    }
    process([[samples = []]]) {
      for (const sample of samples) {
        this.sum += sample;
        if (++this.count < ${stepOf(rate)}) continue;
        this.piece[this.length++] = Math.max(-1, Math.min(1, this.sum / ${stepOf(rate)})) * 32767;
        this.sum = this.count = 0;
        if (this.length < this.piece.length) continue;
        this.port.postMessage(this.piece);
        this.length = 0;
      }
      return true;
    }
  });`;

const { addListener, meter, paused } = createRecorderEvents();

const levelOf = (piece: Int16Array) => {
  const power = piece.reduce((sum, sample) => sum + sample ** 2, 0) / piece.length;
  return power > 0 ? 10 * Math.log10(power / 32767 ** 2) : SILENCE;
};

/** So many pieces are put together into one that the browser may keep outside its memory. */
const MANY = 600;

const record = async (withMeter: boolean) => {
  const context = new AudioContext();
  const rate = context.sampleRate;
  const release = holdPage();
  let microphone: MediaStream | undefined;
  let source: MediaStreamAudioSourceNode | undefined;
  let pieces: BlobPart[] = [];
  let isPaused = false;

  const disconnect = () => {
    source?.disconnect();
    if (microphone) stopStream(microphone);
  };
  const end = () => {
    disconnect();
    release();
    return context.close().catch(() => undefined);
  };
  const pause = () => {
    isPaused = true;
    return context.suspend();
  };

  try {
    const script = URL.createObjectURL(new Blob([tapFor(rate)], { type: 'text/javascript' }));
    await context.audioWorklet.addModule(script).finally(() => URL.revokeObjectURL(script));
    const tap = new AudioWorkletNode(context, 'tap', { numberOfOutputs: 0, channelCount: 1, channelCountMode: 'explicit' });
    tap.port.onmessage = ({ data }: MessageEvent<Int16Array<ArrayBuffer>>) => {
      pieces.push(data);
      if (pieces.length > MANY) pieces = [new Blob(pieces)];
      if (withMeter && !isPaused) meter(levelOf(data));
    };

    const connect = async () => {
      microphone = await getUserMedia({ audio: true });
      source = new MediaStreamAudioSourceNode(context, { mediaStream: microphone });
      source.connect(tap);
      // Unplugged, or taken away: what was recorded stays.
      microphone.getAudioTracks()[0].onended = () => {
        if (isPaused) return;
        void pause();
        paused();
      };
    };
    await connect();
    await context.resume();

    return {
      end,
      pause,
      /** Lets the microphone go too. */
      rest() {
        disconnect();
        return pause();
      },
      async resume() {
        if (!microphone?.active) {
          disconnect();
          await connect();
        }
        await context.resume();
        isPaused = false;
      },
      content: () => {
        const samples = new Blob(pieces);
        return new Blob([wavHeader(samples.size, rate / stepOf(rate)), samples], { type: 'audio/wav' });
      },
    };
  } catch (error) {
    await end();
    throw error;
  }
};

let current: Awaited<ReturnType<typeof record>> | undefined;

const underWay = () => {
  if (!current) throw new Error('Nothing is being recorded');
  return current;
};

/** Records from the microphone. */
export const AudioRecorderModule = {
  addListener,

  async startRecording(withMeter: boolean): Promise<void> {
    await AudioRecorderModule.terminate();
    current = await record(withMeter);
  },

  /** Keeps what was recorded as a file of that name. */
  async stopRecording(title: string): Promise<AudioRecording> {
    const recording = underWay();
    await recording.rest();
    const content = recording.content();
    const name = `${title}.wav`;
    const uri = `${Files.caches}/Audio/${name}`;
    try {
      await Files.write(uri, content);
    } catch (error) {
      // Once there is room on the disk it can be tried again, or gone on with.
      paused();
      throw error;
    }
    current = undefined;
    await recording.end();
    return { uri, name, type: 'audio/wav', size: content.size, isTempFile: true };
  },

  pauseRecording: async (): Promise<void> => underWay().pause(),
  resumeRecording: async (): Promise<void> => underWay().resume(),

  /** Throws away what is under way, and lets the microphone go. */
  async terminate(): Promise<void> {
    const recording = current;
    current = undefined;
    await recording?.end();
  },
};
