import { defineConfig } from '@playwright/test';
import { headlessLaunchOptions, userAgent } from '../tools/browser.mjs';

/** The walks use the built client and one local service; each test lives in a world of its own. */
export default defineConfig({
  testDir: '.',
  outputDir: '../test-results',
  // A busy machine takes its time; what is broken stays so.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  workers: process.env['CI'] ? 4 : 6,
  fullyParallel: true,
  retries: process.env['CI'] ? 1 : 0,
  reporter: [
    ['list'],
    ['json', { outputFile: process.env['PLAYWRIGHT_JSON_OUTPUT_FILE'] ?? '../test-results/walk.json' }],
  ],
  globalSetup: './start-service.ts',
  use: {
    locale: 'zh-CN',
    viewport: { width: 1400, height: 1000 },
    userAgent,
    launchOptions: headlessLaunchOptions,
  },
  projects: [
    // First, because the tests of one file run one after the other: at the end the other workers would wait for them.
    { name: 'host', testMatch: 'host/**/*.spec.ts', fullyParallel: false },
    { name: 'client', testMatch: 'walks/**/*.spec.ts' },
  ],
});
