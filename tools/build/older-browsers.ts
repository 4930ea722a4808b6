import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { minify, transformWithOxc, type Plugin } from 'vite';

const FOLDER = resolve(import.meta.dirname, '../../renderer/older-browsers');
/** Tests for the newest functions that the client uses; a browser with these has all others too. */
const HAS_FUNCTIONS = 'window.Iterator&&Promise.try&&Set.prototype.union';
/** The file's address is not part of it, because servers may change addresses, and the page's policy allows only this text. */
const CHECK = `${HAS_FUNCTIONS}||document.write('<script src="'+document.currentScript.dataset.src+'"><\\/script>')`;

/**
 * Loads the polyfills in `renderer/older-browsers/` when functions are missing. A script inserted with
 * `document.write` runs before the page's modules. Other browsers only evaluate the check.
 */
export function olderBrowsers(): Plugin {
  let file = '';
  return {
    name: 'older-browsers',
    apply: 'build',
    async buildStart() {
      const parts = ['functions.ts', 'styles.ts'].map(async (name) => {
        const path = resolve(FOLDER, name);
        const { code } = await transformWithOxc(await readFile(path, 'utf8'), path, { target: 'es2020' });
        // Wrapped in a block, because top-level names of a classic script are global.
        return (await minify(name, `{${code}}`)).code;
      });
      const source = (await Promise.all(parts)).join('');
      file = this.emitFile({ type: 'asset', name: 'older-browsers.js', source });
    },
    generateBundle: {
      order: 'pre',
      handler() {
        file = this.getFileName(file);
      },
    },
    transformIndexHtml: (page) =>
      page.replace(
        '<script type="module"',
        (client) => `<script id="older-browsers" data-src="./${file}">${CHECK}</script>\n    ${client}`,
      ),
  };
}
