// @ts-check
/**
 * Measures the time from launch to the text box of the first screen, for guests and signed-in users, compared with an empty
 * page in the same window. `npm run bench start -- FOLDER` also measures another build of the client (its `dist/client`).
 */
import { mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { _electron } from 'playwright-core';
import { ACCOUNTS, signIn } from '../browser.mjs';
import { build } from '../build.mjs';
import { localDeployment } from '../build/deployment.mjs';
import { findElectron } from '../electron.mjs';
import { SCRIPT_LIMIT_MB } from '../first-screen.mjs';
import { startLocalService } from '../local-service.mjs';
import { root } from '../setup.mjs';

const ROUNDS = 21;

const median = (/** @type {number[]} */ values) =>
  values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN;

/**
 * Records in the page when the text box appears, because Playwright only polls for it.
 *
 * Playwright's debugger parses a script again for every error created while it runs. React creates three at each start, which
 * costs 20 to 30 ms that users do not have. Until the text box appears, errors are therefore created without a stack.
 */
function markUsable() {
  const TracedError = Error;
  globalThis.Error = new Proxy(TracedError, {
    apply: (_target, _this, [message]) =>
      Object.create(TracedError.prototype, { message: { value: message } }),
  });
  const watch = new MutationObserver(() => {
    if (!document.querySelector('textarea, [contenteditable=true]')) return;
    performance.mark('usable');
    globalThis.Error = TracedError;
    watch.disconnect();
    console.debug('usable');
  });
  watch.observe(document, { childList: true, subtree: true });
}

/** The time when the text box appeared (ms since the epoch), and the scripts loaded by then. */
function readUsable() {
  const at = performance.getEntriesByName('usable')[0]?.startTime ?? Number.NaN;
  const scripts = performance
    .getEntriesByType('resource')
    .filter((entry) => /** @type {PerformanceResourceTiming} */ (entry).responseEnd <= at)
    .map((entry) => new URL(entry.name).pathname)
    .filter((path) => path.endsWith('.js'));
  return { at: performance.timeOrigin + at, sincePage: at, scripts };
}

/** @param {import('../bench.mjs').Report} report @param {string[]} others */
export default async function start(report, others) {
  await build({ ifChanged: true });
  findElectron();
  const service = await startLocalService();
  const scratch = mkdtempSync(join(tmpdir(), 'bench-start-'));
  const empty = join(scratch, 'empty');
  mkdirSync(empty);
  writeFileSync(join(empty, 'index.html'), '<!doctype html><title>empty</title><textarea></textarea>');

  /** @param {{ folder?: string, account?: string | undefined }} page */
  const launch = async ({ folder, account }) => {
    const started = Date.now();
    const host = await _electron.launch({
      args: [root],
      cwd: root,
      env: {
        .../** @type {Record<string, string>} */ (process.env),
        LANCE_DEPLOYMENT: JSON.stringify(localDeployment(service.origin)),
        LANCE_USER_DATA: mkdtempSync(join(scratch, 'user-')),
        ...(folder ? { LANCE_CLIENT_DIR: folder } : {}),
      },
    });
    await host.context().addInitScript(markUsable);
    if (account) await signIn(host.context(), `${service.origin}/w/local`, account);
    // Waits for a console message, because polling would make the page compile Playwright's script first.
    const appeared = host.context().waitForEvent('console', (message) => message.text() === 'usable');
    const page = await host.firstWindow();
    await appeared;
    const usable = await page.evaluate(readUsable);
    const isSignedIn = await page.evaluate(() => localStorage.getItem('sw.auth.access_token') !== null);
    await host.close();
    if (isSignedIn !== Boolean(account)) throw new Error('The page began before it was prepared.');
    return { ...usable, time: usable.at - started };
  };

  /** @type {Record<string, Parameters<typeof launch>[0]>} */
  const pages = {
    'empty page': { folder: empty },
    'client, guest': {},
    'client, signed in': { account: ACCOUNTS['complete'] },
  };
  for (const folder of others.map((other) => resolve(other))) {
    pages[`${folder}, guest`] = { folder };
    pages[`${folder}, signed in`] = { folder, account: ACCOUNTS['complete'] };
  }
  /** @type {Record<string, Awaited<ReturnType<typeof launch>>[]>} */ const starts = {};
  for (let round = 0; round < ROUNDS; round += 1) {
    // Every round starts each page once, so that other load on the machine affects all of them.
    for (const [name, page] of Object.entries(pages)) (starts[name] ??= []).push(await launch(page));
  }
  service.stop();
  rmSync(scratch, { recursive: true, force: true });

  /** @param {string} name @param {(start: Awaited<ReturnType<typeof launch>>, round: number) => number} read */
  const medianOf = (name, read) => median((starts[name] ?? []).map(read));
  for (const [name, { folder = join(root, 'dist/client') }] of Object.entries(pages)) {
    const isOwn = folder === join(root, 'dist/client');
    report(
      `${name}: usable after`,
      medianOf(name, ({ time }) => time),
      {},
      ' ms',
    );
    report(
      '  of these, in the page',
      medianOf(name, ({ sincePage }) => sincePage),
      {},
      ' ms',
    );
    if (folder === empty) continue;
    const ratio = medianOf(
      name,
      ({ time }, round) => time / (starts['empty page']?.[round]?.time ?? Number.NaN),
    );
    report('  ÷ empty page of the same round', ratio, isOwn ? { atMost: 1.2 } : {});
    const bytes = medianOf(name, ({ scripts }) =>
      scripts.reduce((sum, path) => sum + statSync(join(folder, path)).size, 0),
    );
    report('  script until then', bytes / 1e6, isOwn ? { atMost: SCRIPT_LIMIT_MB } : {}, ' MB');
  }
}
