// @ts-check
/**
 * `npm run bench NAME`: prints one line per figure (name, value, target, ok or short); exits with 1 when a
 * target is missed.
 */
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { exitWithError, root, setUp } from './setup.mjs';

await setUp();
const [name = '', ...rest] = process.argv.slice(2);
const folder = join(root, 'tools/bench');
const file = join(folder, `${name}.mjs`);
if (!name || !existsSync(file)) {
  const names = readdirSync(folder).flatMap((entry) => (entry.endsWith('.mjs') ? [entry.slice(0, -4)] : []));
  exitWithError(`Name a benchmark: ${names.join(', ')}.`);
}

let isMissed = false;
/**
 * @typedef {(name: string, value: number, target?: { atMost?: number, atLeast?: number }, unit?: string) => void} Report
 * @type {Report}
 */
const report = (figure, value, target = {}, unit = '') => {
  const { atMost = Infinity, atLeast = -Infinity } = target;
  const reached = value <= atMost && value >= atLeast;
  const aim = 'atMost' in target ? `≤ ${atMost}` : 'atLeast' in target ? `≥ ${atLeast}` : '–';
  if (!reached) isMissed = true;
  const text = `${Number(value.toFixed(value < 10 ? 2 : 0))}${unit}`;
  console.log(
    `${figure.padEnd(44)} ${text.padStart(12)}   ${`${aim}${aim === '–' ? '' : unit}`.padEnd(14)} ${aim === '–' ? '' : reached ? 'ok' : 'short'}`,
  );
};
await (await import(file)).default(report, rest);
process.exit(isMissed ? 1 : 0);
