// @ts-check
/**
 * Compares an account of 2,000 chats, files and favourites and 5,000 companies with a new one on a line of 100 ms: what the
 * user waits for and what is downloaded must not grow with the account.
 *   npm run bench account [-- --rounds 3]
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { ACCOUNTS, launchOptions, simulateHost, signIn, userAgent } from '../browser.mjs';
import { build } from '../build.mjs';
import { startLocalService } from '../local-service.mjs';

const LARGE = { chats: 2000, files: 2000, companies: 5000, favourites: 2000 };
const LATENCY = 100;
const DESKTOP = { width: 1400, height: 1000 };
const PHONE = { width: 390, height: 844 };
const QUESTION = '帮我找德国的灯具进口商';

/** Uses the minimum, because other load on the machine can only add time. @param {readonly number[]} figures */
const least = (figures) => Math.min(...figures);

const median = (/** @type {number[]} */ values) =>
  values.toSorted((one, other) => one - other)[values.length >> 1] ?? Number.NaN;

/** The duration of an action, in ms. @param {() => Promise<unknown>} act */
async function time(act) {
  const started = Date.now();
  await act();
  return Date.now() - started;
}

/** @param {import('playwright-core').Browser} browser @param {string} world */
async function openClient(browser, world) {
  /** @param {string} path @param {object} body */
  const control = async (path, body) => {
    const response = await fetch(`${world}/standin/${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${path}: ${response.status} ${await response.text()}`);
    return response.json();
  };
  const context = await browser.newContext({ viewport: DESKTOP, userAgent });
  await context.addInitScript(simulateHost);
  await signIn(context, world, ACCOUNTS['complete'] ?? '');
  const page = await context.newPage();
  page.on('pageerror', (error) => console.error('page error:', error.message));
  const session = await context.newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  await session.send('Network.enable');
  await session.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: LATENCY,
    downloadThroughput: -1,
    uploadThroughput: -1,
  });
  let [asked, bytes] = [0, 0];
  session.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength));
  page.on('request', (request) => {
    // These polls and reports do not depend on what is measured.
    if (!request.url().includes('/web/') || /inbox|event-tracking|stream-status/.test(request.url())) return;
    asked = Date.now();
  });
  const isQuiet = async () => {
    for (const since = Date.now(); Date.now() - Math.max(since, asked) < 2000;)
      await page.waitForTimeout(100);
  };
  const busy = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000;
  };
  /** The MB that are loaded because of an action. @param {() => Promise<unknown>} act */
  const traffic = async (act) => {
    await isQuiet();
    bytes = 0;
    await act();
    await isQuiet();
    return bytes / 1e6;
  };
  return { world, page, control, isQuiet, busy, traffic };
}
/** @typedef {Awaited<ReturnType<typeof openClient>>} Client */

let links = 0;

/** @param {Client} client */
async function measure({ world, page, control, isQuiet, busy, traffic }) {
  const key = `bench/late/${(links += 1)}.md`;
  const chat = await control('long-chat', { messages: 20, account: 'complete', ending: ` [报告](${key})` });
  await page.goto(`${world}/#/chat/${chat.id}`);
  await page.reload({ waitUntil: 'commit' });
  const [opened, listed] = await Promise.all([
    time(() => page.locator(`article[data-message-id="${chat.newest}"]`).waitFor()),
    time(() => page.locator('[data-chat]').nth(5).waitFor()),
  ]);
  await isQuiet();

  // A file made after the start.
  await control('new-file', { key, chat: chat.id });
  const linked = await time(async () => {
    await page.getByRole('button', { name: `打开文件 ${key}` }).click();
    await page.waitForFunction(() => !location.hash.startsWith('#/chat'));
  });
  await page.evaluate((id) => void (location.hash = `/chat/${id}`), chat.id);
  await isQuiet();

  await page.locator(`[data-chat="${chat.id}"]`).click({ button: 'right' });
  await page.getByRole('menuitem', { name: '编辑名称' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('textbox').fill('新名字');
  const renamed = await time(async () => {
    await dialog.getByRole('button', { name: '保存' }).click();
    await dialog.waitFor({ state: 'hidden' });
  });

  await isQuiet();

  await page.getByRole('button', { name: /账号菜单/ }).click();
  const favourites = page.getByRole('navigation', { name: '收藏夹' });
  const saved = await time(async () => {
    await page.getByRole('menuitem', { name: '收藏夹' }).click();
    await favourites.getByRole('button').nth(2).waitFor();
  });
  await favourites.getByRole('button', { name: '返回' }).click();

  await page.getByRole('button', { name: '新对话' }).first().click();
  const size = await traffic(async () => {
    await page.locator('textarea').first().fill(QUESTION);
    await page.locator('textarea').first().press('Enter');
    const offer = page.getByText(/^开始找 \d+ 家/).first();
    await offer.waitFor();
    const done = page.evaluate(
      () => new Promise((resolve) => window.addEventListener('chat:streamDone', resolve, { once: true })),
    );
    // The search announces its companies several times.
    await offer.click();
    await done;
  });

  await page.setViewportSize(PHONE);
  /** @type {number[]} */ const drawings = [];
  for (let pass = 0; pass < 5; pass += 1) {
    await isQuiet();
    const before = await busy();
    await page.getByRole('button', { name: '返回' }).first().click();
    await page.getByRole('heading', { name: '最近' }).waitFor();
    await page.waitForTimeout(500);
    drawings.push((await busy()) - before);
    await page
      .getByRole('button', { name: /条消息的对话|新名字/ })
      .first()
      .click();
  }
  await page.setViewportSize(DESKTOP);
  return { opened, listed, linked, renamed, saved, size, drawn: median(drawings) };
}

/** @param {import('../bench.mjs').Report} report @param {string[]} args */
export default async function bench(report, args) {
  const { values } = parseArgs({ args, options: { rounds: { type: 'string', default: '3' } } });
  await build({ ifChanged: true });
  const service = await startLocalService();
  const browser = await chromium.launch(launchOptions);
  const small = await openClient(browser, `${service.origin}/w/bench-small`);
  const large = await openClient(browser, `${service.origin}/w/bench-large`);
  await large.control('large-account', { account: 'complete', ...LARGE });
  /** @type {Record<'small' | 'large', Awaited<ReturnType<typeof measure>>[]>} */
  const figures = { small: [], large: [] };
  for (let round = 0; round < Number(values.rounds); round += 1) {
    figures.small.push(await measure(small));
    figures.large.push(await measure(large));
  }
  await browser.close();
  service.stop();

  /** @param {string} name @param {keyof Awaited<ReturnType<typeof measure>>} key @param {number} atMost @param {string} [unit] */
  const compare = (name, key, atMost, unit = '') => {
    const [few, many] = [figures.small, figures.large].map((rounds) => least(rounds.map((one) => one[key])));
    report(`${name}, small account`, few ?? Number.NaN, {}, unit);
    report(`${name}, large account`, many ?? Number.NaN, {}, unit);
    report(`${name}, large ÷ small`, (many ?? Number.NaN) / (few ?? Number.NaN), { atMost });
  };
  compare('start: chat of the address', 'opened', 1.2, ' ms');
  compare('start: list of chats', 'listed', 1.2, ' ms');
  compare('link to a new file', 'linked', 1.2, ' ms');
  compare('renaming a chat', 'renamed', 1.2, ' ms');
  compare('favourites', 'saved', 1.2, ' ms');
  compare('question finding buyers', 'size', 1.5, ' MB');
  compare('phone: drawing the list', 'drawn', 1.2, ' ms');
}
