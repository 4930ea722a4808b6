// @ts-check
/**
 * Measures the chat window with long conversations, in the built client with the local service.
 *   npm run bench chat [-- --rounds 15 --only stream|open|scroll|memory]
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { launchOptions, simulateHost, signIn, userAgent, ACCOUNTS } from '../browser.mjs';
import { build } from '../build.mjs';
import { startLocalService } from '../local-service.mjs';

/** The answer to this question has working steps, a table and result cards. */
const QUESTION = '写一篇很长的指南';
const SLOW = 4;
/** Heap node types that belong to the JavaScript engine, such as compiled code that later answers reuse. */
const ENGINE = new Set(['code', 'hidden', 'object shape', 'native', 'synthetic']);

/** @typedef {{ id: number, newest: number }} Chat ids of the chat and of its newest message */

const median = (/** @type {number[]} */ values) =>
  values.toSorted((one, other) => one - other)[values.length >> 1] ?? Number.NaN;

/** Opens a signed-in page in a separate world. @param {import('playwright-core').Browser} browser @param {string} origin @param {string} name */
async function openClient(browser, origin, name) {
  const world = `${origin}/w/${name}`;
  const context = await browser.newContext({ viewport: { width: 1400, height: 1000 }, userAgent });
  await context.addInitScript(simulateHost);
  await signIn(context, world, ACCOUNTS['complete'] ?? '');
  const page = await context.newPage();
  page.on('pageerror', (error) => console.error('page error:', error.message));
  const session = await context.newCDPSession(page);
  // Measures the page's own processor time, unaffected by other load on the machine.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  await session.send('HeapProfiler.enable');

  /** @param {string} path @param {object} body */
  const control = async (path, body) => {
    const response = await fetch(`${world}/standin/${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    return response.json();
  };
  return {
    page,
    session,
    control,
    /** @param {number} messages @returns {Promise<Chat>} */
    addChat: (messages) => control('long-chat', { messages, account: 'complete' }),
    start: async () => {
      await page.goto(`${world}/#/chat`);
      await page.locator('textarea').first().waitFor();
      await page.waitForTimeout(1500);
    },
    metrics: async () => {
      const { metrics } = await session.send('Performance.getMetrics');
      return Object.fromEntries(metrics.map((metric) => [metric.name, metric.value]));
    },
    heap: async () => {
      for (let round = 0; round < 3; round += 1) {
        await session.send('HeapProfiler.collectGarbage');
        await page.waitForTimeout(150);
      }
      const { usedSize } = await session.send('Runtime.getHeapUsage');
      return usedSize / 1e6;
    },
    /** Memory used by the page's own objects and strings, in MB. */
    objects: async () => {
      /** @type {string[]} */ const pieces = [];
      const take = (/** @type {{ chunk: string }} */ { chunk }) => pieces.push(chunk);
      session.on('HeapProfiler.addHeapSnapshotChunk', take);
      await session.send('HeapProfiler.takeHeapSnapshot', { reportProgress: false });
      session.off('HeapProfiler.addHeapSnapshotChunk', take);
      const { snapshot, nodes } = JSON.parse(pieces.join(''));
      const { node_fields: fields, node_types: types } = snapshot.meta;
      const size = fields.indexOf('self_size');
      let sum = 0;
      for (let at = 0; at < nodes.length; at += fields.length) {
        if (!ENGINE.has(types[0][nodes[at]])) sum += nodes[at + size];
      }
      return sum / 1e6;
    },
    /** Opens a chat like a link does. Resolves to the time until its newest message is laid out. @param {Chat} chat */
    open: (chat) =>
      page.evaluate(
        ({ id, newest }) =>
          new Promise((/** @type {(time: number) => void} */ resolve) => {
            const started = performance.now();
            const check = () => {
              const row = document.querySelector(`article[data-message-id="${newest}"]`);
              if (!row?.getBoundingClientRect().height) return false;
              resolve(performance.now() - started);
              return true;
            };
            const observer = new MutationObserver(() => check() && observer.disconnect());
            observer.observe(document.body, { childList: true, subtree: true, attributes: true });
            window.dispatchEvent(new CustomEvent('chat:openConversation', { detail: { chatId: id } }));
          }),
        chat,
      ),
    /** Size of the chat's messages as strings, in MB. @param {Chat} chat */
    recordsOf: async ({ id }) => {
      const token = await page.evaluate(() => localStorage.getItem('sw.auth.access_token'));
      let [size, after] = [0, ''];
      for (;;) {
        const response = await fetch(`${world}/web/chats/${id}/messages?last_message_id=${after}`, {
          headers: { authorization: `Bearer ${token}` },
        });
        const text = await response.text();
        const { has_more, last_message_id } = JSON.parse(text);
        // Two bytes per character.
        size += (text.length * 2) / 1e6;
        if (!has_more) return size;
        after = last_message_id;
      }
    },
    /** Sends the question in the open chat and waits for the whole answer. @param {Chat} chat */
    ask: async (chat) => {
      await page.locator('textarea').first().fill(QUESTION);
      const done = page.evaluate(
        () => new Promise((resolve) => window.addEventListener('chat:streamDone', resolve, { once: true })),
      );
      await page.keyboard.press('Enter');
      await done;
      await page.waitForTimeout(1500);
      chat.newest = Number(
        await page.locator('article[data-message-id]').last().getAttribute('data-message-id'),
      );
    },
  };
}
/** @typedef {Awaited<ReturnType<typeof openClient>>} Client */

/** The script time of an answer in a chat of this length. @param {Client} client @param {number} messages */
async function measureStream(client, messages) {
  const { page, session, metrics, open, ask, addChat } = client;
  const chat = await addChat(messages);
  await client.start();
  await open(chat);
  await page.waitForTimeout(1500);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOW });
  /** @type {number[]} */ const times = [];
  for (let round = 0; round < 3; round += 1) {
    const before = await metrics();
    await ask(chat);
    const after = await metrics();
    times.push(((after['ScriptDuration'] ?? 0) - (before['ScriptDuration'] ?? 0)) * 1000);
  }
  return median(times);
}

/** @param {Client} client @param {number} rounds */
async function measureOpening(client, rounds) {
  const { page, session, open, addChat } = client;
  const [long, short] = [await addChat(1000), await addChat(50)];
  await client.start();
  const cold = await open(long);
  await open(short);
  await page.waitForTimeout(3000);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOW });
  /** @type {{ long: number[], short: number[] }} */ const times = { long: [], short: [] };
  for (let round = 0; round < rounds; round += 1) {
    times.long.push(await open(long));
    await page.waitForTimeout(600);
    times.short.push(await open(short));
    await page.waitForTimeout(600);
  }
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  return { cold, long: median(times.long), short: median(times.short) };
}

/** The longest frame while scrolling. The best of three passes counts, because other load on the machine lengthens
 * frames. @param {Client} client */
async function measureScrolling(client) {
  const { page, open, addChat } = client;
  const chat = await addChat(3000);
  await client.start();
  await open(chat);
  await page.waitForTimeout(2000);
  await page.mouse.move(800, 500);
  /** @type {{ longest: number, usual: number }[]} */ const passes = [];
  for (const direction of [-1, 1, -1]) {
    const frames = page.evaluate(async () => {
      // oxlint-disable-next-line unicorn/consistent-function-scoping -- runs in the page
      const next = () =>
        new Promise((/** @type {FrameRequestCallback} */ drawn) => requestAnimationFrame(drawn));
      /** @type {number[]} */ const lengths = [];
      const end = performance.now() + 4000;
      for (let last = await next(); last < end;) {
        const now = await next();
        lengths.push(now - last);
        last = now;
      }
      return lengths;
    });
    const until = Date.now() + 3800;
    while (Date.now() < until) {
      await page.mouse.wheel(0, direction * 240);
      await page.waitForTimeout(16);
    }
    const lengths = await frames;
    passes.push({ longest: Math.max(...lengths), usual: median(lengths) });
  }
  return passes.toSorted((one, other) => one.longest - other.longest)[0] ?? { longest: NaN, usual: NaN };
}

/** Memory that answers add, and how much remains after another chat was opened, in MB. @param {Client} client */
async function measureMemory(client) {
  const ANSWERS = 6;
  const { page, open, ask, heap, objects, metrics, addChat, recordsOf } = client;
  const [chat, other] = [await addChat(200), await addChat(2)];
  const leave = async () => {
    await open(other);
    await page.waitForTimeout(1500);
  };
  const rest = async () => ({
    objects: await objects(),
    nodes: (await metrics())['Nodes'] ?? 0,
    records: await recordsOf(chat),
  });
  // The same answers without their pauses.
  await client.control('answers', { pace: 0.1 });
  await client.start();
  // The first visit loads what later ones share. Later, the rows of the chat left last stay in memory, so they are answers here too.
  for (let visit = 0; visit < 2; visit += 1) {
    await open(chat);
    for (let round = 0; round < ANSWERS / 2; round += 1) await ask(chat);
    await leave();
  }
  const before = await rest();
  await open(chat);
  await page.waitForTimeout(1500);
  const first = await heap();
  for (let round = 0; round < ANSWERS; round += 1) await ask(chat);
  const last = await heap();
  await leave();
  const after = await rest();
  return {
    each: (last - first) / ANSWERS,
    behind: (after.objects - before.objects - (after.records - before.records)) / ANSWERS,
    nodes: after.nodes / before.nodes,
  };
}

/** @param {import('../bench.mjs').Report} report @param {string[]} args */
export default async function bench(report, args) {
  const { values } = parseArgs({
    args,
    options: { rounds: { type: 'string', default: '15' }, only: { type: 'string' } },
  });
  const wants = (/** @type {string} */ part) => !values.only || values.only === part;
  await build({ ifChanged: true });
  const service = await startLocalService();
  const browser = await chromium.launch(launchOptions);
  const client = (/** @type {string} */ name) => openClient(browser, service.origin, `bench-${name}`);
  // Side by side, because processor time and memory do not depend on other load.
  const [streams, memory] = await Promise.all([
    wants('stream') &&
      Promise.all(
        [2, 3000].map(async (messages) => measureStream(await client(`stream-${messages}`), messages)),
      ),
    wants('memory') && client('memory').then(measureMemory),
  ]);
  if (streams) {
    const [short = Number.NaN, long = Number.NaN] = streams;
    report('answer in a short chat, script', short, {}, ' ms');
    report('answer among 3,000 messages, script', long, {}, ' ms');
    report('long ÷ short chat', long / short, { atMost: 1.2 });
  }
  if (memory) {
    const { each, behind, nodes } = memory;
    report('memory an answer adds', each, { atMost: 2 }, ' MB');
    report('of which remains, without its record', behind, { atMost: 0.05 }, ' MB');
    report('elements after the chat, times those before', nodes, { atMost: 1.1 });
  }
  if (wants('open')) {
    const { cold, long, short } = await measureOpening(await client('open'), Number(values.rounds));
    report('chat of 1,000 messages, first opening', cold, {}, ' ms');
    report('chat of 50 messages in memory', short, {}, ' ms');
    report('chat of 1,000 messages in memory', long, {}, ' ms');
    report('1,000 ÷ 50 messages', long / short, { atMost: 1.25 });
  }
  if (wants('scroll')) {
    const { longest, usual } = await measureScrolling(await client('scroll'));
    report('scrolling 3,000 messages, usual frame', usual, {}, ' ms');
    report('scrolling 3,000 messages, longest frame', longest, { atMost: 50 }, ' ms');
  }
  await browser.close();
  service.stop();
}
