// @ts-check
/**
 * `npm run simulate [NAME]`: tries random sequences with new seeds until it is stopped, and prints each find with the command that
 * repeats it. NAME is the beginning of a file `NAME.simulation.test.tsx`; without it, all take turns.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { basename, join } from 'node:path';
import { exitWithError, local, root, setUp } from './setup.mjs';

const ENDING = '.simulation.test.tsx';
/** Per process, whose start takes as long as some thirty sequences. */
const SEQUENCES = 100;

await setUp();
const [wanted = '', steps] = process.argv.slice(2);
const files = readdirSync(join(root, 'shared/src'), { recursive: true, encoding: 'utf8' }).filter((file) =>
  file.endsWith(ENDING),
);
const nameOf = (/** @type {string} */ file) => basename(file, ENDING);
const chosen = files.filter((file) => nameOf(file).startsWith(wanted));
if (!chosen.length) exitWithError(`Name a simulator: ${files.map(nameOf).join(', ')}.`);

/** @param {string} file @param {Record<string, string>} env */
const runTest = (file, env) =>
  spawnSync(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', join('shared/src', file)], {
    cwd: root,
    encoding: 'utf8',
    env: {
      ...process.env,
      VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true',
      // Each screen leaves much garbage behind.
      NODE_OPTIONS: `${process.env['NODE_OPTIONS'] ?? ''} --max-semi-space-size=64`,
      ...env,
    },
  });

if (steps) {
  const { stdout, stderr, status } = runTest(chosen[0] ?? '', { STEPS: steps });
  console.log(stdout, stderr);
  process.exit(status ?? 1);
}

/** @type {Record<string, { sequences: number, reached: Record<string, number>, kinds: Set<string> }>} */
const totals = {};
for (;;)
  for (const file of chosen) {
    const name = nameOf(file);
    const report = join(local, `simulation-${name}-${process.pid}.json`);
    const seed = String(Math.floor(Math.random() * 2 ** 31));
    const { stdout, stderr } = runTest(file, {
      RUNS: String(SEQUENCES),
      SEED: seed,
      SIMULATION_REPORT: report,
    });
    if (!existsSync(report))
      exitWithError(`${stdout}\n${stderr}\n${name} ended without a report, seed ${seed}.`);
    const total = (totals[name] ??= { sequences: 0, reached: {}, kinds: new Set() });
    for (const line of readFileSync(report, 'utf8').trim().split('\n')) {
      const { sequences, reached, finds } = JSON.parse(line);
      total.sequences += sequences;
      for (const [what, count] of Object.entries(reached))
        total.reached[what] = (total.reached[what] ?? 0) + Number(count);
      for (const [kind, { problem, steps: shortest }] of Object.entries(finds)) {
        if (total.kinds.has(kind)) continue;
        total.kinds.add(kind);
        console.log(`\n${problem}\n  npm run simulate ${name} '${shortest}'\n`);
      }
    }
    rmSync(report);
    const counts = Object.entries(total.reached).map(([what, count]) => `${count} ${what}`);
    const time = new Date().toISOString().slice(11, 16);
    console.log(
      `${time} ${name}: ${[`${total.sequences} sequences`, ...counts, `${total.kinds.size} finds`].join(', ')}`,
    );
  }
