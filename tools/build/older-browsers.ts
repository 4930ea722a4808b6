import { resolve } from 'node:path';
import { build, type Plugin } from 'vite';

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
      // A classic script, which needs a build of its own.
      const built = await build({
        configFile: false,
        publicDir: false,
        logLevel: 'warn',
        build: {
          write: false,
          target: 'es2020',
          rolldownOptions: { input: resolve(FOLDER, 'index.ts'), output: { format: 'iife' } },
        },
      });
      const [output] = [built].flat();
      if (!output || !('output' in output)) throw new Error('no polyfills');
      const source = output.output[0].code;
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
