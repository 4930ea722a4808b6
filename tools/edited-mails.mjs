// @ts-check
/**
 * Types a letter into each mail of the gallery's "ForeignMails" and compares words, links, pictures and looks before and
 * after, and what the editor shows with what the recipient sees: node tools/edited-mails.mjs [-- part of a mail's name]
 */
import { chromium } from 'playwright-core';
import { createServer } from 'vite';
import { launchOptions, rootFolder } from './browser.mjs';
import { setUp } from './setup.mjs';

const LETTER = 'ʘ';
const MAX_SHOWN = 12;
const [name = ''] = process.argv.slice(2).filter((word) => word !== '--');

/** Runs in the page: the words, pictures and links of a box, each with its looks and its place. */
function readLooks(/** @type {Element} */ box) {
  const page = box.ownerDocument;
  const view = /** @type {Window} */ (page.defaultView);
  const { left, top } = box.getBoundingClientRect();
  /** @param {Element} element @param {(style: CSSStyleDeclaration) => string | false} find */
  const inherited = (element, find) => {
    for (let part = /** @type {Element | null} */ (element); part; part = part.parentElement) {
      const found = find(view.getComputedStyle(part));
      if (found) return found;
    }
    return '';
  };
  /** @param {Element} element @param {DOMRect} place */
  const looksOf = (element, place) => {
    const { fontFamily, fontSize, fontWeight, fontStyle, color, letterSpacing, textTransform } =
      view.getComputedStyle(element);
    return {
      font: `${fontStyle} ${fontWeight} ${fontSize} ${fontFamily} ${letterSpacing} ${textTransform}`,
      color,
      background: inherited(
        element,
        (style) => style.backgroundColor !== 'rgba(0, 0, 0, 0)' && style.backgroundColor,
      ),
      line: inherited(element, (style) => style.textDecorationLine !== 'none' && style.textDecorationLine),
      link: element.closest('a')?.getAttribute('href') ?? '',
      x: Math.round(place.left - left),
      y: Math.round(place.top - top),
    };
  };
  const parts = [];
  const walker = page.createTreeWalker(box, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT);
  while (walker.nextNode()) {
    const node = walker.currentNode;
    if (node instanceof /** @type {any} */ (view).HTMLImageElement) {
      const image = /** @type {HTMLImageElement} */ (node);
      const place = image.getBoundingClientRect();
      const size = `${Math.round(place.width)} × ${Math.round(place.height)}`;
      if (place.width)
        parts.push({ text: `[${image.getAttribute('src')} ${size}]`, ...looksOf(image, place) });
    }
    if (node.nodeType !== Node.TEXT_NODE) continue;
    for (const match of (node.textContent ?? '').matchAll(/[^\s\u00A0]+/g)) {
      const range = page.createRange();
      range.setStart(node, match.index);
      range.setEnd(node, match.index + match[0].length);
      const place = range.getBoundingClientRect();
      if (place.width)
        parts.push({ text: match[0], ...looksOf(/** @type {Element} */ (node.parentElement), place) });
    }
  }
  return parts;
}
/** @typedef {ReturnType<typeof readLooks>[number]} Part */

const textOf = (/** @type {Part[]} */ parts) => parts.map(({ text }) => text).join(' ');

/** @param {Part[]} before @param {Part[]} after */
function compare(before, after) {
  if (textOf(before) !== textOf(after)) return [`words: ${textOf(before)}\n       → ${textOf(after)}`];
  const found = [];
  // A shift moves everything below; only its start is a difference. The mails may start at different places.
  let [shiftX, shiftY] = [(after[0]?.x ?? 0) - (before[0]?.x ?? 0), (after[0]?.y ?? 0) - (before[0]?.y ?? 0)];
  for (const [index, one] of before.entries()) {
    const other = /** @type {Part} */ (after[index]);
    for (const key of /** @type {const} */ (['font', 'color', 'background', 'line', 'link']))
      if (one[key] !== other[key]) found.push(`${one.text}: ${key} ${one[key]} → ${other[key]}`);
    const [x, y] = [other.x - one.x, other.y - one.y];
    if (Math.abs(x - shiftX) > 1 || Math.abs(y - shiftY) > 1)
      found.push(`${one.text}: moved by ${x - shiftX}, ${y - shiftY}`);
    [shiftX, shiftY] = [x, y];
  }
  return found;
}

await setUp();
const server = await createServer({ configFile: `${rootFolder}/vite.config.ts`, logLevel: 'error' });
await server.listen();
const address = server.resolvedUrls?.local[0] ?? '';
const browser = await chromium.launch(launchOptions);
const page = await browser.newPage({ viewport: { width: 1100, height: 1000 } });
const picture = '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="100"/>';
await page.route('https://img.example/**', (route) =>
  route.fulfill({ contentType: 'image/svg+xml', body: picture }),
);
await page.goto(`${address}gallery.html?only=ForeignMails`, { timeout: 180_000 });
await page.locator('[role=textbox]').last().waitFor({ timeout: 180_000 });

/** The looks of a mail in a page of its own. @param {string} html @param {string} style */
async function readMail(html, style) {
  const mail = await browser.newPage({ viewport: { width: 760, height: 1000 } });
  await mail.route('https://img.example/**', (route) =>
    route.fulfill({ contentType: 'image/svg+xml', body: picture }),
  );
  const base = `<style>html,body{margin:0}${style}</style>`;
  await mail.setContent(`<!doctype html>${base}${html.replace(/<!doctype[^>]*>/i, '')}`);
  const looks = await mail.locator('body').evaluate(readLooks);
  await mail.close();
  return looks;
}

let failed = 0;
for (const figure of await page.locator('figure').all()) {
  const title = await figure.locator('figcaption').innerText();
  if (!title.includes(name)) continue;
  const stored = () => figure.locator('[data-stored]').getAttribute('data-stored');
  const original = (await stored()) ?? '';
  const box = figure.locator('[role=textbox]');
  await box.evaluate((/** @type {any} */ surface) => {
    const { editor } = surface;
    /** @type {number[]} */ const places = [];
    editor.state.doc.descendants((/** @type {any} */ node, /** @type {number} */ at) => {
      if (node.isText && node.text.trim().length > 3) places.push(at + 2);
      return !node.isAtom;
    });
    editor.commands.setTextSelection(places[Math.floor(places.length / 2)]);
    editor.view.focus();
  });
  await page.keyboard.insertText(LETTER);
  await figure.locator(`[data-stored*="${LETTER}"]`).waitFor({ state: 'attached' });
  const written = ((await stored()) ?? '').replaceAll(LETTER, '');
  await page.keyboard.press('Backspace');
  const differences = compare(await readMail(original, ''), await readMail(written, ''));
  // In the editor's own font, as the recipient's default one is unknown.
  const shown = await box.evaluate((surface) => {
    const { width, paddingLeft, paddingRight, fontFamily, color } = getComputedStyle(surface);
    const link = getComputedStyle(surface).getPropertyValue('--rt-link');
    return {
      width: parseFloat(width) - parseFloat(paddingLeft) - parseFloat(paddingRight),
      fontFamily,
      color,
      link,
    };
  });
  const style = `body{width:${shown.width}px;font:14px/1.6 ${shown.fontFamily};color:${shown.color};background:#fff}a{color:${shown.link}}`;
  const unseen = compare(await box.evaluate(readLooks), await readMail(written, style));
  if (differences.length || unseen.length) failed += 1;
  console.log(`${differences.length || unseen.length ? '✗' : '✓'} ${title}`);
  for (const [heading, lines] of /** @type {const} */ ([
    ['edited', differences],
    ['shown → sent', unseen],
  ])) {
    if (!lines.length) continue;
    console.log(`  ${heading}: ${lines.length}`);
    for (const line of lines.slice(0, MAX_SHOWN)) console.log(`    ${line}`);
  }
  if (process.env['SHOW_HTML']) console.log(written);
}
console.log(failed ? `${failed} mails differ` : 'no mail differs');
await browser.close();
await server.close();
process.exit(failed ? 1 : 0);
