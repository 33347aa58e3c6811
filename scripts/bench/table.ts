/*
 * Runs the measurements, prints them as one table and makes the process fail when a figure is not
 * below its limit. Code measurements are bundled and run in this Node process; after them each
 * screen script runs against one shared browser frame. Words on the command line narrow both, by
 * measurement name for code and by file name for screens.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { runInThisContext } from 'node:vm';
import { finish } from '../run';
import '../testing/browserGlobals';
import { bundleScript } from '../testing/script';
import { largeAnswers } from './answers';
import { openFrame, type ScreenMeasurement } from './chromium';
import type { Figure, Measurement } from './measure';

/** Only what these name is measured; everything when there are none. */
const wanted = process.argv.slice(2);
/**
 * One matching word is enough, and case counts: "map" picks map.ts but not offlineMaps.ts.
 */
const isWanted = (name: string) => wanted.length === 0 || wanted.some((word) => name.includes(word));

/** The app's code in plain Node, as a browser gets it. */
const measureCode = async () => {
  const start = "import * as measurements from './scripts/bench/measurements'; globalThis.measurements = measurements;";
  // The bundle shares this context's globals, which is how the measurements can be read from
  // globalThis afterwards.
  runInThisContext(await bundleScript(start));
  const { measurements } = globalThis as unknown as { measurements: Record<string, Measurement> };
  const answers = largeAnswers();
  const figures: Figure[] = [];
  for (const [name, measure] of Object.entries(measurements)) if (isWanted(name)) figures.push(...(await measure(answers)));
  return figures;
};

/** The built app in Chromium. */
const measureScreens = async () => {
  const folder = join(__dirname, 'screens');
  const files = readdirSync(folder).filter(isWanted);
  const figures: Figure[] = [];
  // No browser is started when the words match no screen.
  if (files.length === 0) return figures;
  const frame = await openFrame();
  try {
    for (const file of files) {
      const { measure } = (await import(join(folder, file))) as { measure: ScreenMeasurement };
      figures.push(...(await measure(frame)));
      // A page that stays open goes on working, and slows down those after it.
      await Promise.all(frame.browser.contexts().map((context) => context.close()));
    }
  } finally {
    await frame.close();
  }
  return figures;
};

/**
 * Two decimals below ten, none from there on: 3.14159 becomes 3.14, and 16.7 becomes 17.
 */
const round = (value: number) => Number(value.toFixed(value < 10 ? 2 : 0));
const valueOf = (figure: Figure) => ('kB' in figure ? figure.kB : figure.ms);
/**
 * A figure exactly at its limit is not kept. Unrounded values are compared, so a row can show the
 * same number twice and still say NO.
 */
const isKept = (figure: Figure) => valueOf(figure) < figure.limit;
const line = (figure: Figure) => ({
  measurement: figure.name,
  measured: round(valueOf(figure)),
  limit: round(figure.limit),
  '': 'kB' in figure ? 'kB' : 'ms',
  'limit is': figure.basis ?? '',
  kept: isKept(figure) ? 'yes' : 'NO',
});

const table = async () => {
  // The screens wait until the code is done, so the two do not slow each other down.
  const figures = [...(await measureCode()), ...(await measureScreens())];
  console.table(figures.map(line));
  if (!figures.every(isKept)) process.exitCode = 1;
};

finish(table());
