import type { RecordingOptions } from './cameraTypes';
import { holdPage } from './browserPage';
import { Files } from './files';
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

type Source = { video: HTMLVideoElement; zoom: () => number; audio: boolean };

/** Records what is shown. Gives the function that ends it. */
export const film = ({ video, zoom, audio }: Source, { onRecordingFinished, onRecordingError }: Omit<RecordingOptions, 'torch'>) => {
  let isWanted = true;
  let recorder: MediaRecorder | undefined;
  const stop = () => {
    isWanted = false;
    if (recorder?.state === 'recording') recorder.stop();
  };

  const record = async () => {
    const context = canvasFor(video);
    const { width, height } = context.canvas;
    // The microphone is on only while something is recorded.
    const sound = audio ? await getUserMedia({ audio: true }) : undefined;
    const pictures = context.canvas.captureStream(FRAMES);
    let frame = 0;
    const draw = () => {
      paint(context, video, zoom());
      frame = video.requestVideoFrameCallback(draw);
    };
    try {
      if (!isWanted) throw new Error('Stopped before it began');
      draw();
      const stream = new MediaStream([...pictures.getTracks(), ...(sound?.getTracks() ?? [])]);
      recorder = new MediaRecorder(stream, { mimeType: 'video/webm', videoBitsPerSecond: width * height * BITS_PER_PIXEL });
      const pieces: Blob[] = [];
      recorder.ondataavailable = ({ data }) => pieces.push(data);
      const end = new Promise((resolve) => recorder!.addEventListener('stop', resolve));
      recorder.start(1000);
      await end;
      return new Blob(pieces, { type: 'video/webm' });
    } finally {
      video.cancelVideoFrameCallback(frame);
      [pictures, sound].forEach((stream) => stream && stopStream(stream));
    }
  };
  const run = async () => {
    const release = holdPage();
    try {
      const content = await record();
      if (!content.size) throw new Error('Nothing was recorded');
      const path = fileFor('webm');
      await Files.write(path, content);
      return path;
    } finally {
      release();
    }
  };
  run().then((path) => onRecordingFinished({ path, isTempFile: true }), onRecordingError);
  return stop;
};
