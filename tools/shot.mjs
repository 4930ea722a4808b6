// @ts-check
/**
 * Takes a screenshot of the running client: npm run shot -- '#/chat' out.png
 *   --size 1400x1000   window size            --as complete   sign in as a seed account
 *   --world name       a separate world      --do file.mjs   its default export gets the page first
 *   --page gallery.html another page instead of the client's
 *   --wait 800         milliseconds of rest   --plain         an ordinary browser, not the desktop window
 * Uses the development server of `npm run dev` if it is running, otherwise starts one temporarily.
 */
import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { parseArgs } from 'node:util';
import {
  ACCOUNTS,
  devServerFile,
  launchOptions,
  simulateHost,
  rootFolder,
  signIn,
  userAgent,
} from './browser.mjs';
import { setUp } from './setup.mjs';

const LONGEST_WAIT_MS = 60_000;

/**
 * Returns a function that waits until the page has requested nothing for a time, and its code is loaded. Event streams
 * stay open and do not count.
 * @param {import('playwright-core').Page} page
 */
function followRequests(page) {
  /** @type {Set<import('playwright-core').Request>} */ const open = new Set();
  let changedAt = Date.now();
  const change = (/** @type {() => unknown} */ update) => {
    update();
    changedAt = Date.now();
  };
  page.on('request', (request) => change(() => open.add(request)));
  page.on('requestfinished', (request) => change(() => open.delete(request)));
  page.on('requestfailed', (request) => change(() => open.delete(request)));
  page.on('response', (response) => {
    if (response.headers()['content-type']?.includes('event-stream'))
      change(() => open.delete(response.request()));
  });
  return async (/** @type {number} */ restMs) => {
    const end = Date.now() + LONGEST_WAIT_MS;
    do {
      await page.waitForTimeout(50);
      // A page that is still busy may request more afterwards.
      const isLoading = await page.evaluate(
        () =>
          new Promise((done) =>
            requestIdleCallback(() => done(document.querySelector('.sw-waiting') !== null)),
          ),
      );
      if (isLoading) changedAt = Date.now();
    } while ((open.size || Date.now() - changedAt < restMs) && Date.now() < end);
  };
}

const text = /** @type {const} */ ({ type: 'string' });
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    size: text,
    as: text,
    world: text,
    do: text,
    wait: text,
    page: text,
    plain: { type: 'boolean' },
  },
});
const [route = '#/chat', file = '/tmp/shot.png'] = positionals;
const [width = 1400, height = 1000] = (values.size ?? '').split('x').filter(Boolean).map(Number);

await setUp();
const { chromium } = await import('playwright-core');

/** @type {{ close(): Promise<void> } | undefined} */ let server;
let address = existsSync(devServerFile) ? JSON.parse(readFileSync(devServerFile, 'utf8')).address : '';
if (
  !address ||
  // The address may now belong to another checkout's server, which does not serve the files of this one.
  !(await fetch(`${address}/@fs${pathToFileURL(rootFolder).pathname}/package.json`).then(
    (answer) => answer.ok,
    () => false,
  ))
) {
  const { createServer } = await import('vite');
  const started = await createServer({ configFile: `${rootFolder}/vite.config.ts`, logLevel: 'error' });
  await started.listen();
  server = started;
  address = started.resolvedUrls?.local[0]?.replace(/\/$/, '') ?? '';
  // Loads the local service, because the page would have to wait for it.
  await fetch(`${address}/w/local/standin`);
}

const browser = await chromium.launch(launchOptions);
const context = await browser.newContext({
  // A window that is smaller than its screen.
  screen: { width: 2560, height: 1440 },
  viewport: { width, height },
  locale: 'zh-CN',
  ...(values.plain ? {} : { userAgent }),
});
if (!values.plain) await context.addInitScript(simulateHost);
if (values.as)
  await signIn(context, `${address}/w/${values.world ?? 'local'}`, ACCOUNTS[values.as] ?? values.as);
const page = await context.newPage();
const rest = followRequests(page);
page.on('pageerror', (error) => console.log('page error:', error.stack ?? error.message));
page.on('console', (line) => {
  if (line.type() === 'error') console.log('console:', line.text());
});
const query = values.world ? `?world=${values.world}` : '';
await page.goto(`${address}/${values.page ?? query}${route}`);
await rest(Number(values.wait ?? 800));
if (values.do) {
  await (await import(resolve(values.do))).default(page, { address });
  await rest(100);
}
await page.screenshot({ path: file });
await browser.close();
await server?.close();
console.log(file);
process.exit();
