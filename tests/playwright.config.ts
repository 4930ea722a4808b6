import { defineConfig } from '@playwright/test';
import { headlessLaunchOptions, userAgent } from '../tools/browser.mjs';

const WAIT = 120_000;

/** All tests share one build and one local service, in which each test has its own world (separate data). */
export default defineConfig({
  testDir: '.',
  outputDir: '../test-results',
  // One long limit for every wait: a busy machine is slow, not wrong.
  timeout: 600_000,
  expect: { timeout: WAIT },
  workers: '75%',
  fullyParallel: true,
  reporter: [
    ['list'],
    ['json', { outputFile: process.env['PLAYWRIGHT_JSON_OUTPUT_FILE'] ?? '../test-results/walk.json' }],
  ],
  globalSetup: './start-service.ts',
  use: {
    actionTimeout: WAIT,
    navigationTimeout: WAIT,
    locale: 'zh-CN',
    viewport: { width: 1400, height: 1000 },
    userAgent,
    launchOptions: headlessLaunchOptions,
    // Saves a tenth of the processor time. Storage is cleared between tests.
    reuseContext: true,
    // Every frame of an animation is drawn by the processor.
    contextOptions: { reducedMotion: 'reduce' },
  },
  projects: [
    // Runs first: its files run their tests in sequence, so starting them last would leave workers idle.
    { name: 'host', testMatch: 'host/**/*.spec.ts', fullyParallel: false },
    { name: 'client', testMatch: 'walks/**/*.spec.ts' },
  ],
});
