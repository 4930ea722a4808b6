// @ts-check
/** `npm test`: runs all checks, the fastest first. The last line is "N passed, N failed". */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { installBrowser, local, root, setUp } from './setup.mjs';

await setUp();
installBrowser();
const FOLDERS = ['main', 'renderer', 'shared', 'service', 'tools', 'tests'];
const reports = { unit: join(local, 'unit.json'), walk: join(local, 'walk.json') };
for (const report of Object.values(reports)) rmSync(report, { force: true });

let passed = 0;
let failed = 0;
/** @param {string} name @param {string[]} command @param {Record<string, string>} [env] */
function run(name, command, env = {}) {
  const started = Date.now();
  console.log(`\n— ${name}`);
  const [program = '', ...args] = command;
  const { status } = spawnSync(process.execPath, [join(root, program), ...args], {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true', ...env },
  });
  console.log(
    `${name}: ${status === 0 ? 'ok' : 'FAILED'} in ${((Date.now() - started) / 1000).toFixed(1)} s`,
  );
  return status === 0;
}
/** @param {boolean} ok */
const count = (ok) => (ok ? (passed += 1) : (failed += 1));
const readReport = (/** @type {string} */ file) => JSON.parse(readFileSync(file, 'utf8'));
/** Adds a test runner's totals. A run that failed without any failing test counts as one failure. */
function countReport(
  /** @type {boolean} */ ok,
  /** @type {string} */ file,
  /** @type {(report: any) => [number, number]} */ read,
) {
  const [good, bad] = existsSync(file) ? read(readReport(file)) : [0, 0];
  passed += good;
  failed += ok ? bad : Math.max(1, bad);
}

count(run('formatting', ['node_modules/oxfmt/bin/oxfmt', '--check', ...FOLDERS]));
count(run('lint', ['node_modules/oxlint/bin/oxlint', '--type-aware', '--deny-warnings', ...FOLDERS]));
count(run('imports', ['tools/check-imports.mjs']));
count(run('types', ['node_modules/typescript/bin/tsc', '-p', '.']));
/** @param {string} name @param {string[]} [files] */
const runUnits = (name, files = []) =>
  run(name, [
    'node_modules/vitest/vitest.mjs',
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${reports.unit}`,
    ...files,
  ]);
let areUnitsGood = runUnits('unit tests');
const units = existsSync(reports.unit) ? readReport(reports.unit) : { numTotalTests: 0, testResults: [] };
/** @type {string[]} */
const failing = units.testResults
  .filter((/** @type {any} */ file) => file.status === 'failed')
  .map((/** @type {any} */ file) => file.name);
if (failing.length) {
  // Tests can time out on a busy machine, so failed files get a second attempt.
  rmSync(reports.unit);
  areUnitsGood = runUnits('unit tests, second attempt', failing);
}
countReport(areUnitsGood, reports.unit, ({ numFailedTests }) => [
  units.numTotalTests - numFailedTests,
  numFailedTests,
]);
const built = run('build', ['tools/build.mjs']);
count(built);
if (built) {
  count(run('first screen', ['tools/first-screen.mjs']));
  countReport(
    run(
      'running application',
      ['node_modules/@playwright/test/cli.js', 'test', '-c', 'tests/playwright.config.ts'],
      {
        PLAYWRIGHT_JSON_OUTPUT_FILE: reports.walk,
      },
    ),
    reports.walk,
    (report) => [report.stats.expected + report.stats.flaky, report.stats.unexpected],
  );
}

console.log(`\n${passed} passed, ${failed} failed`);
process.exit(failed ? 1 : 0);
