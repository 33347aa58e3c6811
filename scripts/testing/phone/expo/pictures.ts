/*
 * Edits pictures by calculating their sizes alone. manipulate reads width and height from a file
 * or an Image, Context changes them step by step, and saveAsync writes a grey JPEG with the
 * resulting size.
 */
import { imageSize } from 'image-size';
import jpeg from 'jpeg-js';
import { randomUUID } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

interface Size {
  width: number;
  height: number;
}

/** A grey picture. */
export const createPhoto = ({ width, height }: Size) => jpeg.encode({ width, height, data: Buffer.alloc(width * height * 4, 128) }).data;

/** Turns and shrinks pictures, without looking at what is on them. */
export const pictures = ({ device }: App): Record<string, StandIn> => {
  class Image {
    constructor(private readonly size: Size) {}
    get width() {
      return this.size.width;
    }
    get height() {
      return this.size.height;
    }
    saveAsync() {
      mkdirSync(new URL('ImageManipulator', device.caches), { recursive: true });
      const uri = `${device.caches}ImageManipulator/${randomUUID()}.jpg`;
      writeFileSync(new URL(uri), createPhoto(this.size));
      return { uri, ...this.size };
    }
  }
  class Context {
    constructor(private size: Size) {}
    resize(wanted: Partial<Size>) {
      const { width, height } = this.size;
      // The factor serves the side that is not given. From 4000 by 3000, a width of 1000 gives
      // 0.25 and so a height of 750. If both sides are given, each is taken as it is; if neither
      // is, the factor is 1.
      const factor = (wanted.width ?? 0) / width || (wanted.height ?? height) / height;
      this.size = { width: Math.round(wanted.width ?? width * factor), height: Math.round(wanted.height ?? height * factor) };
      return this;
    }
    crop({ width, height }: Size) {
      this.size = { width, height };
      return this;
    }
    rotate(degrees: number) {
      // 90 and 270 both leave 90 and swap the sides; 180 and 360 leave 0 and keep them.
      if (degrees % 180) this.size = { width: this.size.height, height: this.size.width };
      return this;
    }
    /**
     * The size can be shared without a copy, because resize, crop and rotate replace the object
     * and never change it. An Image keeps its size when its Context goes on.
     */
    renderAsync() {
      return new Image(this.size);
    }
  }
  return {
    ExpoImageManipulator: {
      Context,
      Image,
      manipulate: (from: string | Image) => {
        const { width, height } = typeof from === 'string' ? imageSize(readFileSync(new URL(from))) : from;
        return new Context({ width, height });
      },
    },
  };
};
