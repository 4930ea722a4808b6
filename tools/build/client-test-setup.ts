import { setImmediate } from 'node:timers/promises';
import { cleanup, configure } from '@testing-library/react';
import { afterAll, afterEach, vi } from 'vitest';
import { localDeployment } from './deployment.mjs';

// The client reads its settings when it is first imported, so they must be in the page before that.
const settings = document.createElement('script');
settings.type = 'application/json';
settings.id = 'deployment';
settings.textContent = JSON.stringify(localDeployment('http://service.test', 'test'));
document.head.append(settings);

// A screen may load on demand, and a busy machine takes its time.
configure({ asyncUtilTimeout: 10_000 });

afterEach(async () => {
  cleanup();
  // What is still being written as a page closes.
  await setImmediate();
  localStorage.clear();
  sessionStorage.clear();
});
// The next file gets an empty page. Stores load their work after their screen is there; a file may end before that.
afterAll(async () => {
  await vi.dynamicImportSettled();
  document.body.replaceChildren();
});
