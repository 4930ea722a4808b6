// @ts-check
/**
 * Measures the outreach workbench with 20 and with 200 companies of 8 steps each: the processor time of the first render, the
 * number of cards rendered again when one company has changed, and the longest frame while scrolling.
 *   npm run bench workbench [-- --rounds 9]
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { ACCOUNTS, launchOptions, simulateHost, signIn, userAgent } from '../browser.mjs';
import { build } from '../build.mjs';
import { startLocalService } from '../local-service.mjs';

const [FEW, MANY] = [20, 200];
const OF_EACH = 20;
const STEPS = 8;
const DAY = 86_400_000;
const NOW = Date.now();

/** @param {number} id @param {string} note */
function member(id, note) {
  const agent_id = 21 + Math.floor(id / OF_EACH);
  const steps = Array.from({ length: STEPS }, (_, index) => ({
    step_key: `step-${index}`,
    action: 'email.send_mail',
    status: index < 2 ? 'AWAITING_APPROVAL' : 'PENDING',
    scheduled_at: new Date(NOW + (index + 1) * DAY).toISOString(),
    contact_id: `contact-${index % 3}`,
    contact_name: `Anna Weber ${index % 3}`,
    contact_email: `anna${index}@example.com`,
    subject: `LED panels for your spring range ${index}`,
    full_text: '<p>Dear Anna, thank you for your interest in our LED panels.</p>'.repeat(12),
    rationale: '对方近期上新灯具品类，先以样品切入。',
  }));
  return {
    agent_id,
    company_basic_id: 1000 + id,
    display_name: `Nordwind Leuchten ${id} GmbH`,
    pool_status: 'pending_approval',
    in_pool: true,
    reviews: [],
    plan: {
      mission_id: 1000 + id,
      workflow_id: `mission-${id}`,
      agent_id,
      company_basic_id: 1000 + id,
      kind: 'step',
      steps: steps.slice(0, 2),
      all_steps: steps,
      timezone: 'Asia/Shanghai',
      daily_digest: { 今日: note, 策略: '先发首封，三天后补充案例，再约电话。' },
    },
  };
}
/** @param {number} count @param {string} changed Text of the first company. */
const board = (count, changed) => ({
  agents: Array.from({ length: count / OF_EACH }, (_, index) => ({
    agent_id: 21 + index,
    agent_name: `助手 ${index + 1}`,
    enabled: true,
    has_mailbox: true,
    pending_approval: OF_EACH,
    total: OF_EACH,
    matched_total: OF_EACH,
  })),
  items: Array.from({ length: count }, (_, id) =>
    member(id, id ? '向采购负责人发送第 1 封开发信。' : changed),
  ),
  total: count,
  status_counts: { pending_approval: count },
  selectable_total: count,
  prospect_total: count,
});

/** Runs in the page before React and counts the cards that were actually rendered. */
function countDrawnCards() {
  /** @typedef {{ flags: number, child: Fiber | null, sibling: Fiber | null, memoizedProps: Record<string, unknown> | null }} Fiber */
  /** @type {Set<unknown>} */ const drawn = new Set();
  const PERFORMED_WORK = 1;
  /** @param {Fiber | null} fiber @param {unknown} card */
  const walk = (fiber, card) => {
    for (let one = fiber; one; one = one.sibling) {
      const own = one.memoizedProps?.['data-anchor-key'] ?? card;
      if (own && one.flags & PERFORMED_WORK) drawn.add(own);
      // A fiber that is not rendered next time keeps its flags and would be counted again.
      one.flags &= ~PERFORMED_WORK;
      walk(one.child, own);
    }
  };
  Object.assign(window, {
    drawnCards: drawn,
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberUnmount: () => {},
      onPostCommitFiberRoot: () => {},
      onCommitFiberRoot: (/** @type {unknown} */ _, /** @type {{ current: Fiber }} */ root) =>
        walk(root.current, null),
    },
  });
}

/** The longest time between two frames while scrolling, in ms. @param {import('playwright-core').Page} page */
async function longestFrame(page) {
  const longest = page.evaluate(
    () =>
      new Promise((/** @type {(longest: number) => void} */ resolve) => {
        const end = performance.now() + 2000;
        let [last, most] = [performance.now(), 0];
        const next = () => {
          const now = performance.now();
          most = Math.max(most, now - last);
          last = now;
          if (now < end) requestAnimationFrame(next);
          else resolve(most);
        };
        requestAnimationFrame(next);
      }),
  );
  const until = Date.now() + 1900;
  while (Date.now() < until) {
    await page.mouse.wheel(0, 150);
    await page.waitForTimeout(16);
  }
  return longest;
}

/** Uses the minimum, because other load on the machine can only add time. @param {readonly number[]} figures */
const least = (figures) => Math.min(...figures);

/** @param {import('../bench.mjs').Report} report @param {string[]} args */
export default async function bench(report, args) {
  const { values } = parseArgs({ args, options: { rounds: { type: 'string', default: '9' } } });
  await build({ ifChanged: true });
  const service = await startLocalService();
  const world = `${service.origin}/w/bench-workbench`;
  const browser = await chromium.launch(launchOptions);
  const context = await browser.newContext({ viewport: { width: 1400, height: 1000 }, userAgent });
  await context.addInitScript(simulateHost);
  await context.addInitScript(countDrawnCards);
  await signIn(context, world, ACCOUNTS['complete'] ?? '');
  const page = await context.newPage();
  page.on('pageerror', (error) => console.error('page error:', error.message));
  let [count, changed] = [FEW, '跟进样品意向。'];
  await page.route(/\/outreach\/workbench\?/, (route) =>
    route.fulfill({ json: { data: board(count, changed) } }),
  );
  await page.goto(`${world}/#/outreach`);
  const cards = page.locator('[data-anchor-key]');
  await cards.first().waitFor();

  const session = await context.newCDPSession(page);
  // Measures the page's own processor time, unaffected by other load on the machine.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const busy = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000;
  };
  /** Switches tabs, which renders the list from scratch. @param {number} size */
  const show = async (size) => {
    count = size;
    const tab = page.getByRole('tab', { selected: false, name: /^(?:全部|待审批)（/ }).first();
    const before = await busy();
    await tab.click();
    await page.waitForFunction(
      (expectedCount) => document.querySelectorAll('[data-anchor-key]').length === expectedCount,
      size,
    );
    await page.waitForTimeout(300);
    return (await busy()) - before;
  };
  /** Measures how much time the browser tools need to read a response. @param {number} size */
  const watch = async (size) => {
    count = size;
    const before = await busy();
    await page.evaluate(async (address) => {
      await (await fetch(address)).arrayBuffer();
    }, `${world}/outreach/workbench?watched`);
    return (await busy()) - before;
  };
  /** @type {Record<number, number[]>} */ const first = { [FEW]: [], [MANY]: [] };
  /** @type {Record<number, number[]>} */ const watching = { [FEW]: [], [MANY]: [] };
  const frames = [];
  for (const size of [FEW, MANY]) await show(size);
  for (let round = 0; round < Number(values.rounds); round += 1) {
    for (const size of [FEW, MANY]) {
      first[size]?.push(await show(size));
      watching[size]?.push(await watch(size));
    }
    await page.mouse.move(800, 700);
    frames.push(await longestFrame(page));
    await page.mouse.move(5, 5);
  }

  await page.evaluate(() => /** @type {Set<unknown>} */ (Reflect.get(window, 'drawnCards')).clear());
  changed = '附上 CE 证书。';
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('outreach:refreshPool', { detail: {} })));
  await page.getByText(changed).first().waitFor({ state: 'attached' });
  await page.waitForTimeout(300);
  const drawn = await page.evaluate(
    () => /** @type {Set<unknown>} */ (Reflect.get(window, 'drawnCards')).size,
  );
  await browser.close();
  service.stop();

  const [few = 0, many = 0] = [FEW, MANY].map(
    (size) => least(first[size] ?? []) - least(watching[size] ?? []),
  );
  report('cost of observing, subtracted: 20 companies', least(watching[FEW] ?? []), {}, ' ms');
  report('cost of observing, subtracted: 200 companies', least(watching[MANY] ?? []), {}, ' ms');
  report('20 companies, first render', few, {}, ' ms');
  report('200 companies, first render', many, {}, ' ms');
  report('200 ÷ 20 companies', many / few, { atMost: 1.5 });
  report('cards rendered when one company changed', drawn, { atMost: 1 });
  report('longest frame while scrolling', least(frames), { atMost: 50 }, ' ms');
}
