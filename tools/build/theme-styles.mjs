// @ts-check
import { resolve } from 'node:path';
import { root } from '../setup.mjs';
import { importSource } from './import-source.mjs';

const SOURCE = resolve(root, 'shared/src/design/tokens/theme-css.ts');
/** Like a file beside its source, so that it is treated as any other style sheet. */
const FILE = SOURCE.replace(/\.ts$/, '.css');

/**
 * Writes the design tokens as CSS variables when the client is built. The page needs no script for them, and the
 * first screen not the tables of colours and sizes.
 * @returns {import('vite').Plugin}
 */
export function themeStyles() {
  return {
    name: 'theme-styles',
    resolveId: (id) => (id === 'virtual:theme.css' ? FILE : null),
    async load(id) {
      if (id !== FILE) return null;
      /** @type {{ module: typeof import('../../shared/src/design/tokens/theme-css'), dependencies: string[] }} */
      const { module, dependencies } = await importSource(SOURCE);
      for (const file of dependencies) this.addWatchFile(file);
      return module.themeCss();
    },
  };
}
