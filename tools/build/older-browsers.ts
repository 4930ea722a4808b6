import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { minify, transformWithOxc, type Plugin } from 'vite';

const FOLDER = resolve(import.meta.dirname, '../../renderer/older-browsers');
/** The newest of the functions that the client calls: a browser with these has the others too. */
const IS_NEW = 'window.Iterator&&Promise.try&&Set.prototype.union';

/**
 * Has the page load `renderer/older-browsers/` where functions are missing. What a page writes into itself while it is read
 * runs before its modules; a browser that lacks nothing reads one line more.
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
        // In a block of its own: the names at the top of a plain script belong to the whole page.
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
        (client) =>
          `<script id="older-browsers">${IS_NEW}||document.write('<script src="./${file}"><\\/script>')</script>\n    ${client}`,
      ),
  };
}
