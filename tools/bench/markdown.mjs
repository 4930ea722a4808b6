// @ts-check
/**
 * Compares the answer renderer with Streamdown on a processor slowed down four times: 60,000 Chinese characters arrive in
 * 16 s. Both get the text at the client's intervals; `--step 16` updates it in every frame, which costs more.
 *   npm run bench markdown [-- --runs 3 --only plain|rich --slow 4 --length 60000 --step 16]
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { launchOptions } from '../browser.mjs';
import { servePages } from './pages/serve.mjs';

const PAGES = /** @type {const} */ (['own', 'streamdown']);
const KINDS = /** @type {const} */ ({ plain: '文本', rich: '代码、公式、链接、长表格' });
const DURATION = 16_000;

const median = (/** @type {number[]} */ values) =>
  values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)] ?? NaN;

/**
 * Runs one stream in a new page.
 * @param {import('playwright-core').Browser} browser @param {string} address
 * @param {'plain' | 'rich'} kind @param {number} length @param {number} slow
 */
async function run(browser, address, kind, length, slow) {
  const page = await browser.newPage({ viewport: { width: 900, height: 800 } });
  page.on('pageerror', (error) => console.error('page error:', error.message));
  await page.goto(address);
  await page.waitForFunction(() => Boolean(window.runBench));
  // Loads the formula renderer first, because it is fetched only once per session.
  await page.evaluate((which) => window.runBench?.(which, 3000, 300), kind);
  await page.waitForTimeout(500);
  const session = await page.context().newCDPSession(page);
  // Measures the page's own processor time, unaffected by other programs.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const script = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? 0) * 1000;
  };
  await session.send('Emulation.setCPUThrottlingRate', { rate: slow });
  // Measures the cost of observing, which is subtracted from the results.
  const idle = await script();
  const watched = await page.evaluate(
    ([which, size]) => window.runBench?.(which, size, 2000, false),
    /** @type {const} */ ([kind, length]),
  );
  const before = await script();
  const figures = await page.evaluate(
    ([which, size, duration]) => window.runBench?.(which, size, duration),
    /** @type {const} */ ([kind, length, DURATION]),
  );
  const after = await script();
  await page.close();
  if (!figures) throw new Error('the page measured nothing');
  const watching = ((before - idle) / (watched?.time ?? NaN)) * figures.time;
  return { ...figures, script: after - before - watching, watching };
}

/** @param {import('../bench.mjs').Report} report @param {string[]} args */
export default async function bench(report, args) {
  const { values } = parseArgs({
    args,
    options: {
      runs: { type: 'string', default: '3' },
      only: { type: 'string' },
      slow: { type: 'string', default: '4' },
      length: { type: 'string', default: '60000' },
      step: { type: 'string', default: '' },
    },
  });
  const { address, close } = await servePages('markdown', PAGES);
  const browser = await chromium.launch(launchOptions);
  for (const kind of /** @type {('plain' | 'rich')[]} */ (Object.keys(KINDS))) {
    if (values.only && values.only !== kind) continue;
    /** @type {Record<string, Awaited<ReturnType<typeof run>>[]>} */
    const runs = { own: [], streamdown: [] };
    // Alternates, so that other load on the machine affects both.
    for (let index = 0; index < Number(values.runs); index += 1)
      for (const name of PAGES)
        runs[name]?.push(
          await run(
            browser,
            `${address}${name}.html?step=${values.step}`,
            kind,
            Number(values.length),
            Number(values.slow),
          ),
        );
    const of = (
      /** @type {string} */ name,
      /** @type {'frames' | 'gap' | 'age' | 'script' | 'watching'} */ figure,
    ) => median((runs[name] ?? []).map((result) => result[figure]));
    console.log(`\n${KINDS[kind]}`);
    report('Streamdown: frames with new text', of('streamdown', 'frames'));
    report('Streamdown: script time', of('streamdown', 'script'), {}, ' ms');
    report('Streamdown: oldest text when drawn', of('streamdown', 'age'), {}, ' ms');
    report('cost of observing, subtracted', of('own', 'watching'), {}, ' ms');
    report('frames with new text', of('own', 'frames'));
    report('script time', of('own', 'script'), {}, ' ms');
    report('frames, times those of Streamdown', of('own', 'frames') / of('streamdown', 'frames'), {
      atLeast: 1,
    });
    report('script time, share of Streamdown', of('own', 'script') / of('streamdown', 'script'), {
      atMost: 0.333,
    });
    // A renderer with more frames also needs more time in total.
    const aFrame = (/** @type {string} */ name) => of(name, 'script') / of(name, 'frames');
    report('script time a frame, share of Streamdown', aFrame('own') / aFrame('streamdown'), {
      atMost: 0.2,
    });
    report('oldest text when drawn', of('own', 'age'), { atMost: 150 }, ' ms');
    report('longest gap between frames', of('own', 'gap'), { atMost: 150 }, ' ms');
  }
  await browser.close();
  await close();
}
