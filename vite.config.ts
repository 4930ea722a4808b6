import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import { controlStylesFirst } from './tools/build/control-styles-first.ts';
import { localService } from './tools/build/local-service-plugin.ts';
import { olderBrowsers } from './tools/build/older-browsers.ts';
import { scriptPolicy } from './tools/build/script-policy.ts';
import { shortImports } from './tools/build/short-imports.ts';
import { stylesInPage } from './tools/build/styles-in-page.ts';
import { themeStyles } from './tools/build/theme-styles.mjs';
import { unitTests } from './tools/build/unit-tests.ts';

const root = import.meta.dirname;
const alias = { '@': resolve(root, 'shared/src') };

/** The readable names of development are some 3 KB of the script that every start waits for. */
const shortClassNames: Plugin = {
  name: 'short-class-names',
  apply: 'build',
  config: () => ({ css: { modules: { generateScopedName: '[hash:base64:6]' } } }),
};

/** The client page: `vite` serves it together with the local service, `vite build` writes `dist/client`. */
export default defineConfig({
  root: resolve(root, 'renderer'),
  publicDir: resolve(root, 'shared/src/design/assets/public'),
  base: './',
  resolve: { alias },
  plugins: [
    react(),
    localService(),
    themeStyles(),
    shortClassNames,
    controlStylesFirst(),
    olderBrowsers(),
    shortImports(),
    stylesInPage(),
    scriptPolicy(),
  ],
  server: { fs: { allow: [root] } },
  build: {
    outDir: resolve(root, 'dist/client'),
    emptyOutDir: true,
    // As a web site the client also runs in what its users have, down to Windows 7. This costs the script nothing.
    target: ['chrome109', 'firefox115', 'safari16.4'],
    chunkSizeWarningLimit: 2500,
    rolldownOptions: {
      // The first screen is a lazy route like any other, but is bundled with the entry.
      checks: { ineffectiveDynamicImport: false },
      // Importing one name from a folder's `index.ts` does not include the whole folder.
      treeshake: { moduleSideEffects: [{ test: /shared\/src\/.*\/index\.ts$/, sideEffects: false }] },
      output: {
        // The first screen in three files, which the browser parses side by side. `$initial` keeps everything else out.
        codeSplitting: {
          groups: [
            {
              name: 'react',
              tags: ['$initial'],
              test: /node_modules\/(react|react-dom|scheduler)\//,
              priority: 2,
            },
            {
              name: 'base',
              tags: ['$initial'],
              test: /node_modules|shared\/src\/(platform|core|routing|design|navigation)\//,
              priority: 1,
            },
            { name: 'app', tags: ['$initial'] },
            // All other styles in one file: the shared code needs most of them, and each part would have to list them.
            { name: 'styles', test: /shared\/src\/[^?]*\.css/ },
            // Code that three or more lazy parts share: opening a chat takes 80 requests instead of 280.
            { name: 'shared', minShareCount: 3, test: /\.tsx?$/ },
          ],
        },
      },
    },
  },
  test: {
    root,
    // A busy machine is slow, not wrong. The waits within a test end before it does (`client-test-setup.ts`).
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 120_000 } },
    projects: unitTests,
  },
});
