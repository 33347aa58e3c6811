/** The dots of a QR code, one base 36 number for each row, and the picture in whose middle they lie. */
interface Scene {
  code: string;
  dot: number;
  width: number;
  height: number;
}

/** Runs in a page, by `page.evaluate` or `page.addInitScript`: its camera sees the code from then on. */
export const showCode = ({ code, dot, width, height }: Scene) => {
  const rows = code.split(' ');
  const side = rows.length;
  const [left, top] = [width, height].map((length) => Math.floor((length - dot * side) / 2));
  const paint = document.createElement('canvas').getContext('2d')!;
  Object.assign(paint.canvas, { width, height });
  const draw = () => {
    paint.fillStyle = 'white';
    paint.fillRect(0, 0, width, height);
    paint.fillStyle = 'black';
    rows.forEach((row, y) => {
      const dots = parseInt(row, 36).toString(2).padStart(side, '0');
      [...dots].forEach((one, x) => one === '1' && paint.fillRect(left + dot * x, top + dot * y, dot, dot));
    });
  };
  setInterval(draw, 50);
  navigator.mediaDevices.getUserMedia = async () => paint.canvas.captureStream(10);
};

declare global {
  /** What a page has ever filmed or recorded with. */
  var tracks: MediaStreamTrack[];
}

/** Runs in a page by `addInitScript`: its camera sees these quarters, as a phone does that is held upright. The microphone stays as it is. */
export const showQuarters = ({ colours, width, height }: { colours: string[]; width: number; height: number }) => {
  globalThis.tracks = [];
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  const film = () => {
    const paint = document.createElement('canvas').getContext('2d')!;
    Object.assign(paint.canvas, { width, height });
    const draw = () =>
      colours.forEach((colour, quarter) => {
        paint.fillStyle = colour;
        paint.fillRect((quarter % 2) * (width / 2), Math.floor(quarter / 2) * (height / 2), width / 2, height / 2);
      });
    setInterval(draw, 50);
    return paint.canvas.captureStream(20);
  };
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = wanted?.video ? film() : await open(wanted);
    globalThis.tracks.push(...stream.getTracks());
    return stream;
  };
};
