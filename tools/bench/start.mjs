// @ts-check
/** From launch to the first drawn screen, beside an empty page in the same window; and the script loaded by then. */
import { mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { _electron } from 'playwright-core';
import { build } from '../build.mjs';
import { localDeployment } from '../build/deployment.mjs';
import { findElectron } from '../electron.mjs';
import { startLocalService } from '../local-service.mjs';
import { root } from '../setup.mjs';

const ROUNDS = 7;
const USABLE = 'textarea, [contenteditable=true]';

const median = (/** @type {number[]} */ values) =>
  values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN;

/**
 * What a second load of the page fetches until its first screen can be used; more follows while it is idle.
 * @param {import('playwright-core').Page} page
 */
async function scriptsBeforeUsable(page) {
  await page.addInitScript((usable) => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector(usable)) return;
      performance.mark('usable');
      watch.disconnect();
    });
    watch.observe(document, { childList: true, subtree: true });
  }, USABLE);
  await page.reload();
  await page.locator(USABLE).first().waitFor();
  return page.evaluate(() => {
    const usable = performance.getEntriesByName('usable')[0]?.startTime ?? Infinity;
    return performance
      .getEntriesByType('resource')
      .filter((entry) => /** @type {PerformanceResourceTiming} */ (entry).responseEnd <= usable)
      .map((entry) => new URL(entry.name).pathname)
      .filter((path) => path.endsWith('.js'));
  });
}

/** @param {import('../bench.mjs').Report} report */
export default async function start(report) {
  await build({ ifChanged: true });
  findElectron();
  const service = await startLocalService();
  const scratch = mkdtempSync(join(tmpdir(), 'bench-start-'));
  const empty = join(scratch, 'empty');
  mkdirSync(empty);
  writeFileSync(join(empty, 'index.html'), '<!doctype html><title>empty</title><textarea></textarea>');

  /** @param {Record<string, string>} env */
  const launch = async (env) => {
    const started = performance.now();
    const host = await _electron.launch({
      args: [root],
      cwd: root,
      env: {
        .../** @type {Record<string, string>} */ (process.env),
        LANCE_DEPLOYMENT: JSON.stringify(localDeployment(service.origin)),
        LANCE_USER_DATA: mkdtempSync(join(scratch, 'user-')),
        ...env,
      },
    });
    const page = await host.firstWindow();
    await page.locator(USABLE).first().waitFor();
    const time = performance.now() - started;
    const scripts = await scriptsBeforeUsable(page);
    await host.close();
    return { time, scripts };
  };

  /** @type {{ client: number[], empty: number[] }} */ const times = { client: [], empty: [] };
  /** @type {string[]} */ let scripts = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    times.empty.push((await launch({ LANCE_CLIENT_DIR: empty })).time);
    const client = await launch({});
    times.client.push(client.time);
    scripts = client.scripts;
  }
  service.stop();
  rmSync(scratch, { recursive: true, force: true });

  const bytes = scripts.reduce((sum, path) => sum + statSync(join(root, 'dist/client', path)).size, 0);
  report('empty page, usable after', median(times.empty), {}, ' ms');
  report('client, usable after', median(times.client), {}, ' ms');
  report('client ÷ empty page', median(times.client) / median(times.empty), { atMost: 1.3 });
  report('script before the first screen is usable', bytes / 1e6, { atMost: 0.6 }, ' MB');
}
