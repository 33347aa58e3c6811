import memoize from 'lodash/memoize';
import {
  getDocument,
  GlobalWorkerOptions,
  PDFDataRangeTransport,
  RenderingCancelledException,
  type PDFDocumentProxy,
  type RenderTask,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
import dingbats from 'pdfjs-dist/standard_fonts/FoxitDingbats.pfb';
import symbols from 'pdfjs-dist/standard_fonts/FoxitSymbol.pfb';
import openjpeg from 'pdfjs-dist/wasm/openjpeg.wasm';
import qcms from 'pdfjs-dist/wasm/qcms_bg.wasm';
import { PDF_MESSAGE, type PdfPage } from '../src/data/files/pdfPage';

const PIECE = 256 * 1024;
/** More are too many for the memory of a phone. */
const MOST_PIXELS = 12_000_000;

type Host = { ReactNativeWebView?: { postMessage(text: string): void } };
const post = (...message: (string | number)[]) => (window as Host).ReactNativeWebView?.postMessage(message.join(':'));

/** Letters and decoders that a file may count on. The other fonts are the system's. */
const ASSETS: Record<string, Uint8Array | undefined> = {
  'FoxitDingbats.pfb': dingbats,
  'FoxitSymbol.pfb': symbols,
  'openjpeg.wasm': openjpeg,
  'qcms_bg.wasm': qcms,
};
class Assets {
  async fetch({ filename }: { filename: string }) {
    const asset = ASSETS[filename];
    if (!asset) throw new Error(`There is no ${filename}`);
    return asset.slice();
  }
}

const bytesOf = (text: string) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));

const answers = new Map<string, (map: string) => void>();
const askForMap = memoize(
  (name: string) =>
    new Promise<string>((resolve) => {
      answers.set(name, resolve);
      post(PDF_MESSAGE.MAP, name);
    }),
);
const receiveMap = (name: string, map: string) => {
  answers.get(name)?.(map);
  if (!map) askForMap.cache.delete(name);
};

/** The library draws on without the letters that it cannot read. */
let lacksLetters = false;

/** Many fonts count on character maps that everybody has. The app has them, and hands over what a page needs. */
class CharacterMaps {
  async fetch({ name }: { name: string }) {
    const map = await askForMap(name);
    if (map) return { cMapData: bytesOf(map), isCompressed: true };
    lacksLetters = true;
    throw new Error(`There is no ${name}`);
  }
}

/** The file stays with the app, which hands over what a page needs. */
class Source extends PDFDataRangeTransport {
  override requestDataRange(start: number, end: number) {
    post(PDF_MESSAGE.PIECE, start, end);
  }
}

let source: Source;
let file: Promise<PDFDocumentProxy>;
let drawing: RenderTask | undefined;
/** Counts what has been asked for: only the last is drawn. */
let asked = 0;

const draw = async (number: number, scale: number) => {
  const turn = ++asked;
  drawing?.cancel();
  const page = await (await file).getPage(number);
  if (turn !== asked) return;

  // At scale 1 a page is as wide as the view.
  const { width: paper } = page.getViewport({ scale: 1 });
  const size = page.getViewport({ scale: (scale * document.documentElement.clientWidth) / paper });
  const density = Math.min(devicePixelRatio, Math.sqrt(MOST_PIXELS / (size.width * size.height)));
  const canvas = document.createElement('canvas');
  canvas.id = 'the-canvas';
  canvas.width = Math.floor(size.width * density);
  canvas.height = Math.floor(size.height * density);
  canvas.style.width = `${size.width}px`;

  drawing = page.render({ canvas, viewport: size, transform: [density, 0, 0, density, 0, 0] });
  await drawing.promise;
  const old = document.getElementById('the-canvas') as HTMLCanvasElement;
  old.replaceWith(canvas);
  // Or its memory waits for the next clean-up.
  old.width = old.height = 0;
  if (old.dataset.page !== String(number)) scrollTo(scrollX, 0);
  canvas.dataset.page = String(number);
  post(PDF_MESSAGE.DRAWN, number);
  if (lacksLetters) post(PDF_MESSAGE.BROKEN, number);

  const { items } = await page.getTextContent();
  canvas.setAttribute('role', 'img');
  canvas.setAttribute('aria-label', items.map((item) => ('str' in item ? item.str : '')).join(' '));
  if (turn !== asked) return;
  page.cleanup();
  // Its fonts are read anew for the next page: what was missing may be there by then.
  if (lacksLetters) await (await file).cleanup();
  lacksLetters = false;
};

const renderPage = (number: number, scale: number) => {
  draw(number, scale).catch((error) => {
    if (!(error instanceof RenderingCancelledException)) post(PDF_MESSAGE.BROKEN, number);
  });
};

const load = (size: number) => {
  const script = document.getElementById('worker')!.textContent;
  GlobalWorkerOptions.workerPort = new Worker(URL.createObjectURL(new Blob([script], { type: 'text/javascript' })));
  source = new Source(size, null);
  file = getDocument({
    range: source,
    rangeChunkSize: PIECE,
    disableAutoFetch: true,
    disableStream: true,
    useWorkerFetch: false,
    CMapReaderFactory: CharacterMaps,
    StandardFontDataFactory: Assets,
    WasmFactory: Assets,
    cMapUrl: '/',
    standardFontDataUrl: '/',
    wasmUrl: '/',
  }).promise;
  file.then(
    ({ numPages }) => {
      post(PDF_MESSAGE.COUNT, numPages);
      renderPage(1, 1);
    },
    () => post(PDF_MESSAGE.BROKEN, 0),
  );
};

const receive = (start: number, piece: string) => source.onDataRange(start, bytesOf(piece));

Object.assign(window, { load, renderPage, receive, receiveMap } satisfies PdfPage);
