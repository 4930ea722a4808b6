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
configure({ asyncUtilTimeout: 20_000 });

// As new browsers answer: an effect that hands the promise on has React take it for its clean-up.
Object.assign(Element.prototype, { scrollIntoView: () => Promise.resolve() });

const { addEventListener } = window;
const { createObjectURL, revokeObjectURL } = URL;
const listeners: Parameters<typeof addEventListener>[] = [];
window.addEventListener = (...listener: Parameters<typeof addEventListener>) => {
  listeners.push(listener);
  addEventListener(...listener);
};

afterEach(async () => {
  // What a page keeps soon, it writes at the latest as it closes, or it would lie there in the next test.
  window.dispatchEvent(new Event('pagehide'));
  cleanup();
  await setImmediate();
  localStorage.clear();
  sessionStorage.clear();
});

// Test files share a window. The next one finds it as new, and modules that know nothing of this file.
afterAll(async () => {
  // Stores load their work after their screen is there; a file may end before that.
  await vi.dynamicImportSettled();
  vi.unstubAllGlobals();
  for (const listener of listeners) window.removeEventListener(...listener);
  Object.assign(window, { addEventListener });
  Object.assign(URL, { createObjectURL, revokeObjectURL });
  // What lies ahead after a way back is gone with it.
  window.history.pushState(null, '', '/');
  document.head.replaceChildren();
  document.body.replaceChildren();
  vi.resetModules();
});
