import { decode, encode } from 'jpeg-js';
import piexif from 'piexifjs';

const COLOURS: Record<string, number[]> = { R: [255, 0, 0], G: [0, 255, 0], B: [0, 0, 255], W: [255, 255, 255] };

/** A JPEG picture whose quarters have these colours, as in "RG/BW", with what a camera would write into it. */
export const createPicture = (quarters: string, width: number, height: number, orientation = 1) => {
  const rows = quarters.split('/');
  const data = Buffer.alloc(width * height * 4, 255);
  for (let at = 0; at < width * height; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    data.set(COLOURS[rows[Number(y >= height / 2)][Number(x >= width / 2)]], at * 4);
  }
  const tags = { '0th': { [piexif.ImageIFD.Orientation]: orientation, [piexif.ImageIFD.Make]: 'Camera' } };
  const picture = encode({ data, width, height }, 95).data;
  return Buffer.from(piexif.insert(piexif.dump(tags), picture.toString('binary')), 'binary');
};

/** What is in such a picture, as those see it who know nothing of cameras. */
export const readPicture = (file: Buffer) => {
  const { data, width, height } = decode(file, { maxMemoryUsageInMB: 2000 });
  const colourAt = (x: number, y: number) => {
    const at = (Math.floor(y * height) * width + Math.floor(x * width)) * 4;
    const sign = [...data.subarray(at, at + 3)].map((value) => (value > 128 ? 255 : 0)).join();
    return Object.keys(COLOURS).find((name) => COLOURS[name].join() === sign) ?? '?';
  };
  const row = (y: number) => colourAt(0.25, y) + colourAt(0.75, y);
  const { '0th': tags = {}, GPS = {} } = piexif.load(file.toString('binary'));
  const { Orientation, Make } = piexif.ImageIFD;
  return { quarters: `${row(0.25)}/${row(0.75)}`, width, height, orientation: tags[Orientation], camera: tags[Make], GPS };
};
