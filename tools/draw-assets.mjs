// @ts-check
/**
 * Renders the client's pictures from shared/src/design/assets/drawings: node tools/draw-assets.mjs [part of a name]
 * The PNG files are committed, so that builds need no browser.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright-core';
import { picture } from '../shared/src/design/assets/drawings/pen.mjs';
import { applicationIcons, pictures } from '../shared/src/design/assets/drawings/index.mjs';
import { launchOptions } from './browser.mjs';
import { root } from './setup.mjs';

const assets = join(root, 'shared/src/design/assets');
const filter = process.argv[2] ?? '';
const all = [
  ...Object.entries(pictures).map(([name, drawing]) => ({ file: join('public/assets', name), ...drawing })),
  ...Object.entries(applicationIcons).map(([name, drawing]) => ({ file: join('icon', name), ...drawing })),
];

const browser = await chromium.launch(launchOptions);
const page = await browser.newPage();
for (const { file, draw, box, width } of all.filter((one) => one.file.includes(filter))) {
  const height = Math.round((width * box[1]) / box[0]);
  await page.setViewportSize({ width, height });
  const svg = picture(box[0], box[1], draw).replace('<svg ', `<svg width="${width}" height="${height}" `);
  await page.setContent(`<style>body{margin:0}svg{display:block}</style>${svg}`);
  const png = await page.screenshot({ omitBackground: true });
  mkdirSync(dirname(join(assets, file)), { recursive: true });
  writeFileSync(join(assets, file), png);
  console.log(`${file} ${width}×${height} ${Math.ceil(png.length / 1024)} KB`);
}
await browser.close();
