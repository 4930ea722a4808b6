import { resolve } from 'node:path';
import { defineConfig } from 'vite';

const root = resolve(import.meta.dirname, '../..');

/** The host process with what it loads on demand, and the two bridges, one file each. They need nothing but `electron`. */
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
