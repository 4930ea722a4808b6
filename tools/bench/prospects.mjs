// @ts-check
/**
 * Compares a list of 10,000 companies with one of 200 on a processor slowed down four times, and measures the client while
 * it reloads 10,000 companies.
 *   npm run bench prospects [-- --rounds 7 --only list|reload]
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { ACCOUNTS, launchOptions, simulateHost, signIn, userAgent } from '../browser.mjs';
import { build } from '../build.mjs';
import { startLocalService } from '../local-service.mjs';
import { servePages } from './pages/serve.mjs';

const [FEW, MANY] = [200, 10_000];
const SLOW = 4;

/** Returns a value from the better quarter, because other load on the machine can only worsen results. */
const bestQuartile = (/** @type {number[]} */ values, /** @type {'least' | 'most'} */ best) => {
  const sorted = values.toSorted((one, other) => (best === 'least' ? one - other : other - one));
  return sorted[values.length >> 2] ?? Number.NaN;
};

/** Counts frames during two seconds of scrolling. @param {import('playwright-core').Page} page */
async function scroll(page) {
  const frames = page.evaluate(
    () =>
      new Promise((/** @type {(frames: number) => void} */ resolve) => {
        const end = performance.now() + 2000;
        let count = 0;
        const next = () => {
          count += 1;
          if (performance.now() < end) requestAnimationFrame(next);
          else resolve(count);
        };
        requestAnimationFrame(next);
      }),
  );
  const until = Date.now() + 1900;
  while (Date.now() < until) {
    await page.mouse.wheel(0, 120);
    await page.waitForTimeout(16);
  }
  return frames;
}

/** @param {import('playwright-core').Browser} browser @param {number} rounds */
async function measureList(browser, rounds) {
  const { address, close } = await servePages('prospects', ['list']);
  const page = await browser.newPage({ viewport: { width: 1200, height: 800 } });
  page.on('pageerror', (error) => console.error('page error:', error.message));
  await page.goto(`${address}list.html`);
  await page.waitForFunction(() => Boolean(window.showList));
  const session = await page.context().newCDPSession(page);
  // Measures the page's own processor time, unaffected by other load on the machine.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const busy = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000;
  };
  /** Renders the list and returns the processor time, in ms. @param {number} count */
  const show = async (count) => {
    await page.evaluate(() => window.showList?.());
    const before = await busy();
    await page.evaluate((size) => window.showList?.(size), count);
    return (await busy()) - before;
  };
  for (const count of [FEW, MANY]) await show(count);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOW });
  await page.mouse.move(500, 500);
  /** @type {Record<number, { first: number[], frames: number[] }>} */
  const figures = { [FEW]: { first: [], frames: [] }, [MANY]: { first: [], frames: [] } };
  for (let round = 0; round < rounds; round += 1)
    // Alternates, so that other load on the machine affects both.
    for (const count of round % 2 ? [MANY, FEW] : [FEW, MANY]) {
      for (let draw = 0; draw < 3; draw += 1) figures[count]?.first.push(await show(count));
      await page.waitForTimeout(500);
      figures[count]?.frames.push(await scroll(page));
    }
  await show(MANY);
  await page.waitForTimeout(1000);
  await page.evaluate(() => void (window.drawnRows ?? []).splice(0));
  await page.getByRole('checkbox').nth(2).click();
  await page.waitForTimeout(300);
  const ticked = await page.evaluate(() => new Set(window.drawnRows).size);
  await page.close();
  await close();
  return {
    first: (/** @type {number} */ count) => bestQuartile(figures[count]?.first ?? [], 'least'),
    frames: (/** @type {number} */ count) => bestQuartile(figures[count]?.frames ?? [], 'most'),
    ticked,
  };
}

/** The longest task that blocks the page while all companies are reloaded. @param {import('playwright-core').Browser} browser */
async function measureReload(browser) {
  await build({ ifChanged: true });
  const service = await startLocalService();
  const world = `${service.origin}/w/bench-prospects`;
  const context = await browser.newContext({ viewport: { width: 1400, height: 1000 }, userAgent });
  await context.addInitScript(simulateHost);
  await signIn(context, world, ACCOUNTS['many'] ?? '');
  const page = await context.newPage();
  page.on('pageerror', (error) => console.error('page error:', error.message));
  const isQuiet = async () => {
    // Waits until there were no requests for a while.
    for (let last = Date.now(); Date.now() - last < 4000; await page.waitForTimeout(200))
      if (asked > last) last = asked;
  };
  let [asked, pages] = [0, 0];
  page.on('request', (request) => {
    if (!request.url().includes('/prospect/companies?')) return;
    asked = Date.now();
    pages += 1;
  });
  await page.goto(`${world}/#/customer`);
  await page.getByRole('listitem').first().waitFor();
  await isQuiet();
  pages = 0;
  await page.evaluate(() => {
    const tasks = /** @type {number[]} */ ([]);
    Object.assign(window, { longTasks: tasks });
    new PerformanceObserver((list) =>
      tasks.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({
      type: 'longtask',
    });
    window.dispatchEvent(new CustomEvent('customer:refreshCompanies'));
  });
  await isQuiet();
  const tasks = /** @type {number[]} */ (await page.evaluate(() => Reflect.get(window, 'longTasks')));
  await context.close();
  service.stop();
  return { longest: Math.max(0, ...tasks), pages };
}

/** @param {import('../bench.mjs').Report} report @param {string[]} args */
export default async function bench(report, args) {
  const { values } = parseArgs({
    args,
    options: { rounds: { type: 'string', default: '7' }, only: { type: 'string' } },
  });
  const wants = (/** @type {string} */ part) => !values.only || values.only === part;
  const browser = await chromium.launch(launchOptions);
  if (wants('list')) {
    const { first, frames, ticked } = await measureList(browser, Number(values.rounds));
    report('200 companies, first draw', first(FEW), {}, ' ms');
    report('10,000 companies, first draw', first(MANY), {}, ' ms');
    report('first draw, 10,000 ÷ 200', first(MANY) / first(FEW), { atMost: 1.25 });
    report('frames while scrolling 200, 2 s', frames(FEW));
    report('frames while scrolling 10,000, 2 s', frames(MANY));
    report('frames, 10,000 ÷ 200', frames(MANY) / frames(FEW), { atLeast: 0.9 });
    report('rows drawn for one tick', ticked, { atMost: 1 });
  }
  if (wants('reload')) {
    const { longest, pages } = await measureReload(browser);
    report('10,000 reloaded, requests', pages, { atLeast: 50 });
    report('10,000 reloaded, longest task', longest, { atMost: 50 }, ' ms');
  }
  await browser.close();
}
