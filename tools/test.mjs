// @ts-check
/** `npm test`: runs all checks in parallel, as they often wait. The last line is "N passed, N failed". */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import { installBrowser, local, root, setUp } from './setup.mjs';

await setUp();
installBrowser();
const FOLDERS = ['main', 'renderer', 'shared', 'service', 'tools', 'tests'];
const reports = { unit: join(local, 'unit.json'), walk: join(local, 'walk.json') };
for (const report of Object.values(reports)) rmSync(report, { force: true });

let passed = 0;
let failed = 0;
/** Tests that passed only when repeated: their faults show on a busy machine. */
const repeated = /** @type {string[]} */ ([]);
/**
 * Runs a program and prints its output when it has ended, or immediately if it is `live`.
 * @param {string} name @param {string[]} command @param {{ env?: Record<string, string>, live?: boolean }} [options]
 * @returns {Promise<boolean>} whether it succeeded
 */
async function run(name, [program = '', ...args], { env = {}, live = false } = {}) {
  const started = Date.now();
  const child = spawn(process.execPath, [join(root, program), ...args], {
    cwd: root,
    stdio: ['ignore', live ? 'inherit' : 'pipe', live ? 'inherit' : 'pipe'],
    env: { ...process.env, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true', ...env },
  });
  /** @type {Buffer[]} */
  const output = [];
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (data) => output.push(data));
  const status = await new Promise((resolve) => child.on('close', resolve).on('error', resolve));
  const result = status === 0 ? 'ok' : 'FAILED';
  const seconds = ((Date.now() - started) / 1000).toFixed(1);
  console.log(`\n${Buffer.concat(output).toString()}— ${name}: ${result} in ${seconds} s`);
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

async function checkSources() {
  count(await run('formatting', ['node_modules/oxfmt/bin/oxfmt', '--check', ...FOLDERS]));
  count(await run('lint', ['node_modules/oxlint/bin/oxlint', '--type-aware', '--deny-warnings', ...FOLDERS]));
  count(await run('imports', ['tools/check-imports.mjs']));
  count(await run('types', ['node_modules/typescript/bin/tsc', '-p', '.']));
}

/** The failed tests of these files, or a file's name if it failed as a whole. @param {any[]} files */
const failedUnits = (files) =>
  files.flatMap(({ name, status, assertionResults }) => {
    const file = relative(root, name);
    const tests = assertionResults.filter((/** @type {any} */ test) => test.status === 'failed');
    if (status === 'failed' && !tests.length) return file;
    return tests.map((/** @type {any} */ test) => `${file}: ${test.fullName}`);
  });

/** The names of tests that passed only when repeated. @param {any} suite @returns {string[]} */
const flakyWalks = ({ file, specs = [], suites = [] }) => [
  ...specs
    .filter((/** @type {any} */ { tests }) =>
      tests.some((/** @type {any} */ test) => test.status === 'flaky'),
    )
    .map((/** @type {any} */ { title }) => `tests/${file}: ${title}`),
  ...suites.flatMap(flakyWalks),
];

async function runUnitTests() {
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
  let areUnitsGood = await runUnits('unit tests');
  const units = existsSync(reports.unit) ? readReport(reports.unit) : { numTotalTests: 0, testResults: [] };
  /** @type {any[]} */
  const failing = units.testResults.filter((/** @type {any} */ file) => file.status === 'failed');
  if (failing.length) {
    // Tests can fail on a busy machine, so their files get a second attempt.
    rmSync(reports.unit);
    const files = failing.map(({ name }) => name);
    areUnitsGood = await runUnits('unit tests, second attempt', files);
    const again = existsSync(reports.unit) ? failedUnits(readReport(reports.unit).testResults) : [];
    repeated.push(...failedUnits(failing).filter((name) => !again.includes(name)));
  }
  countReport(areUnitsGood, reports.unit, ({ numFailedTests }) => [
    units.numTotalTests - numFailedTests,
    numFailedTests,
  ]);
}

async function runApplication() {
  const isBuilt = await run('build', ['tools/build.mjs']);
  count(isBuilt);
  if (!isBuilt) return;
  count(await run('first screen', ['tools/first-screen.mjs']));
  const isGood = await run(
    'running application',
    ['node_modules/@playwright/test/cli.js', 'test', '-c', 'tests/playwright.config.ts', '--retries=1'],
    { env: { PLAYWRIGHT_JSON_OUTPUT_FILE: reports.walk }, live: true },
  );
  countReport(isGood, reports.walk, ({ stats, suites }) => {
    repeated.push(...suites.flatMap(flakyWalks));
    return [stats.expected + stats.flaky, stats.unexpected];
  });
}

await Promise.all([runApplication(), checkSources(), runUnitTests()]);

if (repeated.length)
  console.log(`\nPassed only at the second attempt:\n${repeated.map((name) => `  ${name}\n`).join('')}`);
console.log(`\n${passed} passed, ${failed} failed`);
process.exit(failed ? 1 : 0);
