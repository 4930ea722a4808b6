import { defineConfig } from '@playwright/test';
import { launchOptions, userAgent } from '../tools/browser.mjs';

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
  use: { locale: 'zh-CN', viewport: { width: 1400, height: 1000 }, userAgent, launchOptions },
  projects: [
    { name: 'client', testMatch: 'walks/**/*.spec.ts' },
    { name: 'host', testMatch: 'host/**/*.spec.ts', fullyParallel: false },
  ],
});
