// @ts-check
/**
 * Opens each screen while its GET requests ("readings") fail, and prints the screens on which something is then missing without a
 * message, loads for ever, or does not come back after 重试: node tools/failing-readings.mjs [part of a path]
 *   --kind empty,page  only these kinds of failure (refused, empty, page, silent, guest, ended)
 *   --each             instead, each reading alone, refused
 *   --size 390x844     window size          --all   also prints screens without a finding
 *   --at-once 3        pages open side by side
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { ACCOUNTS, headlessLaunchOptions, signIn, simulateHost, userAgent } from './browser.mjs';
import { build } from './build.mjs';
import { startLocalService } from './local-service.mjs';
import { setUp } from './setup.mjs';

/** @typedef {import('playwright-core').Page} Page */
/** @typedef {import('playwright-core').Route} Route */

const SCREENS = [
  '/chat',
  '/chat/101',
  '/chat/110',
  '/customer',
  '/customer-tag-manage-modal',
  '/customer-company-detail',
  '/credit-modal',
  '/credit-detail',
  '/email',
  '/agent',
  '/outreach?agentId=21',
  '/outreach/new',
  '/outreach?tab=email_records',
  '/outreach?tab=dashboard',
  '/bgcheck',
  '/inbox',
  '/team',
  '/team/points',
  '/knowledge-base',
  '/knowledge-base/wiki',
  '/knowledge-base/files',
  '/knowledge-base/deliverables',
  '/knowledge-base/builds',
  '/knowledge-base/search?q=LED',
  '/mobile-user-menu',
  '/mobile-profile-form',
  '/mobile-account-security',
  '/mobile-notification-settings',
  '/mobile-storage',
];
/** What the service answers instead. A request without an answer ends when the client's time is up. */
const ANSWERS = /** @type {Record<string, (route: Route) => unknown>} */ ({
  refused: (route) => route.fulfill({ status: 500, json: { error: 'down' } }),
  empty: (route) => route.fulfill({ json: {} }),
  page: (route) =>
    route.fulfill({ status: 504, contentType: 'text/html', body: '<h1>504 Gateway Time-out</h1>' }),
  silent: () => undefined,
  ended: (route) => route.fulfill({ status: 401, json: { error: 'expired' } }),
});
const KINDS = [...Object.keys(ANSWERS), 'guest'];
const LONGER_THAN_ANY_READING_MS = 62_000;
const LONGEST_WAIT_MS = 60_000;
/** Suggestions in an empty chat, which is complete without them: they come back when the user returns. */
const MAY_BE_MISSING = /quick-prompt|content\/config/;
const LOADING = /加载中|统计中|正在(读取|加载|统计|检查|打开)/;

const text = /** @type {const} */ ({ type: 'string' });
const flag = /** @type {const} */ ({ type: 'boolean' });
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { kind: text, size: text, each: flag, all: flag, 'at-once': { type: 'string', default: '2' } },
});
const [width = 1440, height = 900] = (values.size ?? '').split('x').filter(Boolean).map(Number);

await setUp();
await build({ ifChanged: true });
const service = await startLocalService();
const browser = await chromium.launch(headlessLaunchOptions);
let visits = 0;
let rows = 0;

let free = Number(values['at-once']);
const waiting = /** @type {(() => void)[]} */ ([]);
/** Runs a job once fewer pages than `--at-once` are open. @template T @param {() => Promise<T>} job */
async function inTurn(job) {
  if (free > 0) free--;
  else await new Promise((resolve) => waiting.push(() => resolve(undefined)));
  try {
    return await job();
  } finally {
    // The newest first, so that a screen is finished before the next one starts.
    const next = waiting.pop();
    if (next) next();
    else free++;
  }
}

/**
 * Lines of the screen without numbers, which change from visit to visit. The sidebar is part of the chat's only.
 * @param {Page} page
 */
async function linesOf(page) {
  const main = page.locator('main');
  const hasFrame = !page.url().endsWith('#/chat') && (await main.count()) === 1;
  const shown = await (hasFrame ? main : page.locator('body')).innerText();
  return shown
    .split('\n')
    .map((line) => line.replaceAll(/[\d:.,%]+/g, '').trim())
    .filter((line) => line.length > 1);
}

/** Requests that will still be answered. @type {WeakMap<Page, Set<import('playwright-core').Request>>} */
const openRequests = new WeakMap();

/** @param {Page} page */
function followRequests(page) {
  const open = new Set();
  openRequests.set(page, open);
  page.on('request', (request) => open.add(request));
  page.on('requestfinished', (request) => open.delete(request));
  page.on('requestfailed', (request) => open.delete(request));
  page.on('response', (response) => {
    if (response.headers()['content-type']?.includes('event-stream')) open.delete(response.request());
  });
  return open;
}

/**
 * Waits until the page has its answers and stays the same for a moment; longer while it says that it loads.
 * @param {Page} page
 */
async function settle(page) {
  const end = Date.now() + LONGEST_WAIT_MS;
  let before = '';
  for (let calm = 0; calm < 20 && Date.now() < end;) {
    await page.waitForTimeout(400);
    const now = (await linesOf(page)).join('\n');
    const isCalm = now === before && !openRequests.get(page)?.size;
    calm = isCalm ? calm + (LOADING.test(now) || !now ? 1 : 5) : 0;
    before = now;
  }
}

/** @param {string} screen @param {{ kind?: string, only?: string | undefined }} [fault] */
async function visit(screen, { kind = '', only } = {}) {
  const context = await browser.newContext({ userAgent, locale: 'zh-CN', viewport: { width, height } });
  await context.addInitScript(simulateHost);
  const world = `${service.origin}/w/readings-${visits++}`;
  const account = ACCOUNTS[screen.startsWith('/team') ? 'admin' : 'complete'] ?? '';
  if (kind !== 'guest') await signIn(context, world, account);
  const page = await context.newPage();
  // The machine may be busy.
  page.setDefaultTimeout(180_000);
  const open = followRequests(page);
  const readings = /** @type {Set<string>} */ (new Set());
  let isFailing = kind in ANSWERS;
  if (kind === 'silent') await page.clock.install();
  await page.route(/\/w\/[^/]+\/web\//, async (route) => {
    const request = route.request();
    const path = new URL(request.url()).pathname
      .replace(/^.*?\/web/, '')
      .replaceAll(/\/(\d+|u-[^/]+)/g, '/:id');
    const isRead = request.method() === 'GET';
    if (isRead) readings.add(path);
    const fails = isFailing && (kind === 'ended' || (isRead && (!only || only === path)));
    if (fails && kind === 'silent') open.delete(request);
    await (fails ? ANSWERS[kind]?.(route) : route.fallback());
  });
  await page.goto(`${world}/#${screen}`);
  await settle(page);
  // Once only: later, automatic retries are pending. So what starts after other readings have ended still loads.
  if (kind === 'silent') {
    await page.clock.fastForward(LONGER_THAN_ANY_READING_MS);
    await settle(page);
  }
  return { page, readings, recover: () => void (isFailing = false), close: () => context.close() };
}

/** @param {Page} page */
const retryButtons = (page) => page.getByRole('button', { name: /重试$/ });

/** @typedef {{ lines: string[], again: () => Promise<string[]> }} Healthy */

/** @param {string} screen @param {Healthy} healthy @param {string} kind @param {string} [only] */
async function check(screen, healthy, kind, only) {
  rows++;
  const { page, recover, close } = await visit(screen, { kind, only });
  const shown = await linesOf(page);
  /** @param {string[]} lines */
  async function missing(lines) {
    const gone = healthy.lines.filter((line) => !lines.includes(line));
    if (!gone.length) return gone;
    // Lines that a second visit does not show depend on chance or time.
    const again = await healthy.again();
    return gone.filter((line) => again.includes(line));
  }
  const finds = [];
  const loading = shown.find((line) => LOADING.test(line));
  if (loading) finds.push(`loads for ever: ${loading}`);
  const isSignedIn = kind !== 'guest' && kind !== 'ended';
  const hasRetry = isSignedIn && (await retryButtons(page).count()) > 0;
  const gone = isSignedIn && !hasRetry ? await missing(shown) : [];
  if (gone.length && !MAY_BE_MISSING.test(only ?? ''))
    finds.push(`no 重试, without: ${gone.slice(0, 5).join(' / ')}`);
  if (hasRetry || gone.length) {
    recover();
    for (let turn = 0; turn < 5 && (await retryButtons(page).count()); turn++) {
      await retryButtons(page)
        .first()
        .click({ timeout: 3000 })
        .catch(() => undefined);
      await settle(page);
    }
    // What the sidebar shows loads again by itself, at the latest when the user returns.
    if (screen === '/chat') await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    await settle(page);
    const lost = await missing(await linesOf(page));
    if (lost.length) finds.push(`not back after 重试: ${lost.slice(0, 5).join(' / ')}`);
  }
  await close();
  const instead = shown.filter((line) => !healthy.lines.includes(line)).slice(0, 6);
  if (finds.length || values.all)
    console.log(
      `${screen} ${kind} ${only ?? ''}\n  ${[...finds, `shown instead: ${instead.join(' / ')}`].join('\n  ')}`,
    );
}

/** @param {string} screen */
async function visitHealthy(screen) {
  const { page, readings, close } = await visit(screen);
  const lines = await linesOf(page);
  await close();
  return { lines, readings };
}

/** What every screen reads for sidebar and stores. Each of them alone fails only in the chat, or in a named screen. */
let common = /** @type {Set<string>} */ (new Set());

/** @param {string} screen */
async function checkScreen(screen) {
  const { lines, readings: all } = await inTurn(() => visitHealthy(screen));
  /** @type {Promise<string[]> | undefined} */
  let second;
  const again = () => (second ??= visitHealthy(screen).then((other) => other.lines));
  const healthy = { lines: [...new Set(lines)], again };
  const readings = [...all];
  const faults = values.each
    ? readings
        .filter((path) => screen === '/chat' || !common.has(path))
        .map((only) => ({ kind: 'refused', only }))
    : KINDS.filter((name) => !values.kind || values.kind.split(',').includes(name)).map((kind) => ({
        kind,
        only: undefined,
      }));
  const reportError = (/** @type {Error} */ error) => console.log(`${screen}: not tried, ${error.message}`);
  await Promise.all(
    faults.map(({ kind, only }) => inTurn(() => check(screen, healthy, kind, only)).catch(reportError)),
  );
  console.log(`${screen}: ${readings.length} readings`);
}

try {
  if (values.each && !positionals[0]) common = (await visitHealthy('/chat')).readings;
  await Promise.all(SCREENS.filter((path) => path.includes(positionals[0] ?? '')).map(checkScreen));
  console.log(`${rows} rows`);
} finally {
  await browser.close();
  service.stop();
}
