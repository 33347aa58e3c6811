import { scriptElement } from '../core/pageScript';
import type { PdfPage } from '../data/files/pdfPage';
import { pageAsset } from '../platform/pageAsset';

const scripts = { page: '', worker: '' };

/** The viewer is there only once these are: then it opens without a connection too. */
export const fetchPdfScripts = async () => {
  [scripts.page, scripts.worker] = await Promise.all([pageAsset('pdf.js'), pageAsset('pdfWorker.js')]);
};

let maps: Record<string, string | undefined> | undefined;
/** Few files need one, so nobody waits for them to open the others. */
export const fetchCharacterMaps = async () => (maps ??= JSON.parse(await pageAsset('characterMaps.json')) as NonNullable<typeof maps>);

const STYLE = 'html { background: #000; } body { margin: 0; } canvas { display: block; margin: 0 auto; background: #fff; }';

/** The page in which PDF files are drawn, as one text. */
export const pdfDocument = () => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <title>PDF</title>
    <meta name="viewport" content="width=device-width, initial-scale=0.65, maximum-scale=1, user-scalable=yes">
    <style>${STYLE}</style>
    ${scriptElement(scripts.worker, 'id="worker" type="text/plain"')}
    ${scriptElement(scripts.page)}
  </head>
  <body><div><canvas id="the-canvas" width="0" height="0"></canvas></div></body>
</html>`;

/** The text that calls an operation of the page. */
export const pdfCall = <Name extends keyof PdfPage>(name: Name, ...values: Parameters<PdfPage[Name]>) =>
  `${name}(${values.map((value) => JSON.stringify(value)).join()})`;
