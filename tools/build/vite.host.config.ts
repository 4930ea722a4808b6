import { resolve } from 'node:path';
import { defineConfig } from 'vite';

const root = resolve(import.meta.dirname, '../..');

/**
 * Builds the host process with its dynamic imports and the two preload scripts, one file each. Only
 * `electron` stays external.
 */
export default defineConfig(({ mode }) => ({
  root,
  resolve: { alias: { '@': resolve(root, 'shared/src') } },
  build: {
    ssr: resolve(root, `main/${mode}.ts`),
    outDir: resolve(root, 'dist/host'),
    emptyOutDir: false,
    target: 'node22',
    minify: false,
    rolldownOptions: {
      external: ['electron'],
      output: { format: 'cjs', entryFileNames: `${mode}.cjs`, chunkFileNames: '[name].cjs' },
    },
  },
  ssr: { noExternal: true },
}));
