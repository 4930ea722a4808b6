// @ts-check
import { join, resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { build, preview } from 'vite';
import { themeStyles } from '../../build/theme-styles.mjs';
import { root } from '../../setup.mjs';

/** Builds the pages in a benchmark's folder like the client, and serves them. @param {string} name @param {readonly string[]} pages */
export async function servePages(name, pages) {
  const folder = join(root, 'tools/bench', name);
  /** @type {import('vite').InlineConfig} */
  const config = {
    configFile: false,
    root: folder,
    logLevel: 'error',
    resolve: { alias: { '@': resolve(root, 'shared/src') } },
    plugins: [react(), themeStyles()],
    build: {
      outDir: join(root, 'dist/bench', name),
      emptyOutDir: true,
      target: 'chrome140',
      chunkSizeWarningLimit: 5000,
      rollupOptions: { input: pages.map((page) => join(folder, `${page}.html`)) },
    },
    preview: { port: 0, host: '127.0.0.1' },
  };
  await build(config);
  const server = await preview(config);
  return { address: server.resolvedUrls?.local[0] ?? '', close: () => server.close() };
}
