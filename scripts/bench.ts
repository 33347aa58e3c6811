import { runInThisContext } from 'node:vm';
import { largeAnswers } from './bench/answers';
import type { Figure, Measurement } from './bench/measure';
import { finish } from './run';
import './testing/browserGlobals';
import { bundleScript } from './testing/script';

const line = ({ name, ms, limit, basis }: Figure) => ({
  measurement: name,
  'takes (ms)': Number(ms.toFixed(2)),
  'limit (ms)': Number(limit.toFixed(2)),
  'limit is': basis ?? '',
  kept: ms < limit ? 'yes' : 'NO',
});

/** Measures the app's code in plain Node, as a browser gets it, with a large organisation. */
const bench = async () => {
  const start = "import { MEASUREMENTS } from './scripts/bench/measurements'; globalThis.measurements = MEASUREMENTS;";
  runInThisContext(await bundleScript(start));
  const { measurements } = globalThis as unknown as { measurements: Measurement[] };
  const answers = largeAnswers();
  const figures: Figure[] = [];
  for (const measure of measurements) figures.push(...(await measure(answers)));
  console.table(figures.map(line));
  if (figures.some(({ ms, limit }) => ms >= limit)) process.exitCode = 1;
};

finish(bench());
