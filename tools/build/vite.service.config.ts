import { resolve } from 'node:path';
import { defineConfig } from 'vite';

const root = resolve(import.meta.dirname, '../..');

/** Bundles the local service into a single file for Node. */
export default defineConfig({
  root,
  resolve: { alias: { '@': resolve(root, 'shared/src') } },
  build: {
    ssr: resolve(root, 'service/server.ts'),
    outDir: resolve(root, 'dist/service'),
    emptyOutDir: true,
    target: 'node20',
    minify: false,
    rolldownOptions: { output: { entryFileNames: 'server.js' } },
  },
  ssr: { noExternal: true },
});
