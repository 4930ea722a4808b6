// @ts-check
/**
 * Measures how long texts from strangers keep the page busy, in the built client: each text of `texts/texts.mjs` in each place of
 * `texts/places.mjs`, in seconds of processor time beyond a text of one line.
 *   npm run bench texts [-- --text 'colons|lines' --place 'mail' --at-once 2]
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import {
  ACCOUNTS,
  headlessLaunchOptions,
  launchOptions,
  simulateHost,
  signIn,
  userAgent,
} from '../browser.mjs';
import { build } from '../build.mjs';
import { startLocalService } from '../local-service.mjs';
import { PLACES } from './texts/places.mjs';
import { SHORT, TEXTS } from './texts/texts.mjs';

/** @typedef {import('./texts/places.mjs').Place} Place @typedef {import('./texts/places.mjs').Text} Text */

const MOST_SECONDS = 3;
/** A page that is busy for longer than usual by this time is closed. */
const GIVE_UP_SECONDS = 12;
const POLL_MS = 200;
const IDLE_POLLS = 6;
const sleep = (/** @type {number} */ ms) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * The page's processor time until it has shown the text and rests. A browser of its own, because a page that hangs could not be closed.
 * @param {string} origin @param {Place} place @param {Text} text @param {number} [usual]
 */
async function secondsToShow(origin, place, text, usual = Infinity) {
  const browser = await chromium.launch({ ...headlessLaunchOptions, args: launchOptions.args });
  const system = await browser.newBrowserCDPSession();
  const seconds = async () => {
    const { processInfo } = await system.send('SystemInfo.getProcessInfo');
    return Math.max(...processInfo.map(({ type, cpuTime }) => (type === 'renderer' ? cpuTime : 0)));
  };
  try {
    const world = `${origin}/w/texts-${crypto.randomUUID()}`;
    const context = await browser.newContext({ viewport: { width: 1440, height: 900 }, userAgent });
    await context.addInitScript(simulateHost);
    await signIn(context, world, ACCOUNTS['complete'] ?? '');
    const page = await context.newPage();
    page.setDefaultTimeout(180_000);
    let isShown = !place.path;
    if (place.path)
      await page.route(place.path, async (route) => {
        if (route.request().method() !== 'GET') return route.fallback();
        const response = await route.fetch();
        const body = await response.json();
        place.write?.(body, text);
        await route.fulfill({ response, json: body });
        isShown = true;
      });
    /** @type {unknown} */ let failure;
    let isOpen = false;
    const opening = page.goto(`${world}/#${place.route}`).then(() => place.open?.(page, text));
    opening.then(
      () => (isOpen = true),
      (error) => (failure = error),
    );
    let last = 0;
    for (let idle = 0; idle < IDLE_POLLS;) {
      await sleep(POLL_MS);
      const now = await seconds();
      idle = isOpen && isShown && now - last < 0.02 ? idle + 1 : 0;
      last = now;
      if (now > usual + GIVE_UP_SECONDS) break;
      if (failure) throw failure;
    }
    return last;
  } finally {
    await browser.close();
  }
}

/** Filters entries by name. */
const chosen =
  (/** @type {string} */ pattern) =>
  (/** @type {[string, unknown]} */ [name]) =>
    new RegExp(pattern).test(name);

/** @param {import('../bench.mjs').Report} report @param {string[]} args */
export default async function bench(report, args) {
  const { values } = parseArgs({
    args,
    options: {
      text: { type: 'string', default: '' },
      place: { type: 'string', default: '' },
      'at-once': { type: 'string', default: '2' },
    },
  });
  await build({ ifChanged: true });
  const service = await startLocalService();
  const cells = Object.entries(PLACES)
    .filter(chosen(values.place))
    .map((place) => ({ place, texts: Object.entries(TEXTS).filter(chosen(values.text)) }));
  await Promise.all(
    Array.from({ length: Number(values['at-once']) }, async () => {
      for (let next = cells.shift(); next; next = cells.shift()) {
        const [name, place] = next.place;
        const usual = await secondsToShow(service.origin, place, SHORT);
        for (const [text, content] of next.texts) {
          const seconds = await secondsToShow(service.origin, place, content, usual).catch((error) => {
            console.error(`${name}: ${text}: ${error.message}`);
            return Number.NaN;
          });
          report(`${name}: ${text}`, seconds - usual, { atMost: MOST_SECONDS }, ' s');
        }
      }
    }),
  );
  service.stop();
}
