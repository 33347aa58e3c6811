import type { RecordingOptions } from './cameraTypes';
import { holdPage } from './browserPage';
import { Files } from './files';
import { settle } from './settle';
import { getUserMedia, stopStream } from './webrtc';

/** Takes the part of the picture that a zoom leaves, at its middle, and never out of shape: the phone may be turned meanwhile. */
export const paint = (context: CanvasRenderingContext2D, video: HTMLVideoElement, zoom: number) => {
  const { width, height } = context.canvas;
  const scale = Math.min(width / video.videoWidth, height / video.videoHeight) * zoom;
  const [wide, high] = [video.videoWidth * scale, video.videoHeight * scale];
  context.drawImage(video, (width - wide) / 2, (height - high) / 2, wide, high);
};

export const canvasFor = ({ videoWidth: width, videoHeight: height }: HTMLVideoElement) => {
  if (!width || !height) throw new Error('The camera shows nothing yet');
  return Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!;
};

export const fileFor = (extension: string) => `${Files.caches}/camera/${crypto.randomUUID()}.${extension}`;

const FRAMES = 30;
/** Enough for a moving picture without visible blocks. */
const BITS_PER_PIXEL = 3;
const PATIENCE_MS = 3000;

type Source = {
  video: HTMLVideoElement;
  zoom: () => number;
  /** Nothing: with sound if there can be any. */
  audio?: boolean;
};

/** A phone has to work hard to draw every picture anew, so only what is enlarged at the start is recorded as it is shown. */
const picturesOf = ({ video, zoom }: Source) => {
  if (zoom() <= 1) return { tracks: (video.srcObject as MediaStream).getVideoTracks(), end: () => {} };
  const context = canvasFor(video);
  const stream = context.canvas.captureStream(FRAMES);
  const drawing = setInterval(() => paint(context, video, zoom()), 1000 / FRAMES);
  const end = () => {
    clearInterval(drawing);
    stopStream(stream);
  };
  return { tracks: stream.getTracks(), end };
};

const openMicrophone = async (audio?: boolean) => {
  if (audio === false) return undefined;
  return getUserMedia({ audio: true }).catch((error) => {
    if (audio) throw error;
    return undefined;
  });
};

/** Records what is shown. Gives the function that ends it. */
export const film = (source: Source, on: Omit<RecordingOptions, 'torch'>) => {
  let end = () => {};
  const isEnded = new Promise<void>((resolve) => (end = resolve));

  const record = async (mimeType: string) => {
    const { videoWidth, videoHeight } = source.video;
    // The microphone is on only while something is recorded.
    const sound = await openMicrophone(source.audio);
    const pieces: Blob[] = [];
    let endPictures = () => {};
    try {
      // The camera may have gone while the browser was still asking for the microphone.
      const pictures = picturesOf(source);
      endPictures = pictures.end;
      const recorder = new MediaRecorder(new MediaStream([...pictures.tracks, ...(sound?.getTracks() ?? [])]), {
        mimeType,
        videoBitsPerSecond: videoWidth * videoHeight * BITS_PER_PIXEL,
      });
      recorder.ondataavailable = ({ data }) => pieces.push(data);
      const hasBegun = new Promise((resolve) => recorder.addEventListener('start', resolve));
      const hasStopped = new Promise((resolve) => recorder.addEventListener('stop', resolve));
      recorder.start(1000);
      on.onRecordingStarted();
      await Promise.race([isEnded, hasStopped]);
      // A busy device takes a moment for its first picture; without it nothing would be left.
      await settle(Promise.race([hasBegun, hasStopped]), PATIENCE_MS).catch(() => undefined);
      if (recorder.state !== 'inactive') recorder.stop();
      await hasStopped;
    } finally {
      endPictures();
      if (sound) stopStream(sound);
    }
    return new Blob(pieces, { type: mimeType });
  };
  const run = async () => {
    const release = holdPage();
    try {
      // A Safari before 18.4 writes no WebM.
      const format = MediaRecorder.isTypeSupported('video/webm') ? 'webm' : 'mp4';
      const content = await record(`video/${format}`);
      if (!content.size) throw new Error('Nothing was recorded');
      const path = fileFor(format);
      await Files.write(path, content);
      return path;
    } finally {
      release();
    }
  };
  run().then((path) => on.onRecordingFinished({ path, isTempFile: true }), on.onRecordingError);
  return end;
};
