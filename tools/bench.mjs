// @ts-check
/** `npm run bench NAME`: one line a figure (name, value, target, ok or short); exits 1 when one is short. */
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { giveUp, root, setUp } from './setup.mjs';

await setUp();
const [name = '', ...rest] = process.argv.slice(2);
const folder = join(root, 'tools/bench');
const file = join(folder, `${name}.mjs`);
if (!name || !existsSync(file)) {
  const names = readdirSync(folder).flatMap((entry) => (entry.endsWith('.mjs') ? [entry.slice(0, -4)] : []));
  giveUp(`Name a benchmark: ${names.join(', ')}.`);
}

let short = false;
/**
 * @typedef {(name: string, value: number, target?: { atMost?: number, atLeast?: number }, unit?: string) => void} Report
 * @type {Report}
 */
const report = (figure, value, target = {}, unit = '') => {
  const { atMost = Infinity, atLeast = -Infinity } = target;
  const reached = value <= atMost && value >= atLeast;
  const aim = 'atMost' in target ? `≤ ${atMost}` : 'atLeast' in target ? `≥ ${atLeast}` : '–';
  if (!reached) short = true;
  const shown = `${Number(value.toFixed(value < 10 ? 2 : 0))}${unit}`;
  console.log(
    `${figure.padEnd(44)} ${shown.padStart(12)}   ${`${aim}${aim === '–' ? '' : unit}`.padEnd(14)} ${aim === '–' ? '' : reached ? 'ok' : 'short'}`,
  );
};
await (await import(file)).default(report, rest);
process.exit(short ? 1 : 0);
