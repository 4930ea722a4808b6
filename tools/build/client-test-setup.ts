import { cleanup, configure, getConfig } from '@testing-library/react';
import * as React from 'react';
import { afterAll, afterEach, vi } from 'vitest';
import { localDeployment } from './deployment.mjs';
import { endTest, recordTimers } from './end-of-test';

// The client reads its settings from the page when it is first imported.
const settings = document.createElement('script');
settings.type = 'application/json';
settings.id = 'deployment';
settings.textContent = JSON.stringify(localDeployment('http://service.test', 'test'));
document.head.append(settings);

/** Screens may load on demand, which takes long on a busy machine. */
const timeout = 120_000;
const { waitFor } = vi;
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout, ...options });

configure(({ getElementError }) => ({
  asyncUtilTimeout: timeout,
  // `waitFor` adds the document to the error when it gives up. Printing it after each attempt takes long.
  getElementError(message, container) {
    const isWaiting = Reflect.get(getConfig(), '_disableExpensiveErrorDiagnostics');
    if (!isWaiting) return getElementError(message, container);
    return Object.assign(new Error(message ?? ''), { name: 'TestingLibraryElementError' });
  },
}));

// Recording a stack for each element takes React a tenth of the time.
const internals = Reflect.get(React, '__CLIENT_INTERNALS_DO_NOT_USE_OR_WARN_USERS_THEY_CANNOT_UPGRADE');
Object.defineProperty(internals, 'recentlyCreatedOwnerStacks', {
  get: () => Infinity,
  set: () => {},
  configurable: true,
});

// jsdom searches the whole page for the labels of each control, and queries by role or label read those of all controls.
for (const { prototype } of [HTMLButtonElement, HTMLInputElement, HTMLSelectElement, HTMLTextAreaElement])
  Object.defineProperty(prototype, 'labels', {
    get(this: HTMLElement) {
      const others = this.id ? [...document.getElementsByTagName('label')] : [];
      const labels = new Set([this.closest('label'), ...others]);
      return [...labels].filter((label) => label?.control === this);
    },
    configurable: true,
  });

// New browsers return a promise here. An effect that returned it would fail, because React would use it as a
// clean-up function.
Object.assign(Element.prototype, { scrollIntoView: () => Promise.resolve() });

const { addEventListener } = window;
const { createObjectURL, revokeObjectURL } = URL;
const listeners: Parameters<typeof addEventListener>[] = [];
window.addEventListener = (...listener: Parameters<typeof addEventListener>) => {
  listeners.push(listener);
  addEventListener(...listener);
};

// A form that the browser sends itself reloads the page, which jsdom does not.
window.addEventListener('submit', ({ defaultPrevented }) => {
  if (!defaultPrevented) throw new Error('This form reloads the page');
});

// jsdom runs all frames by one interval. If a test replaced or cleared it, no later test would get a frame.
const { setTimeout, clearTimeout } = globalThis;
window.requestAnimationFrame = (callback) => Number(setTimeout(() => callback(performance.now()), 16));
window.cancelAnimationFrame = (frame) => clearTimeout(frame);
const stopRecording = recordTimers();

afterEach(async () => {
  // Triggers delayed writes to storage, which would otherwise happen during the next test.
  window.dispatchEvent(new Event('pagehide'));
  cleanup();
  vi.useRealTimers();
  // Still needs the test's globals.
  await endTest();
  vi.unstubAllGlobals();
  localStorage.clear();
  sessionStorage.clear();
});

// Test files share one window. Resets it and all modules for the next file.
afterAll(async () => {
  // Stores import code after their screen was rendered, possibly after the file has ended.
  await vi.dynamicImportSettled();
  stopRecording();
  for (const listener of listeners) window.removeEventListener(...listener);
  Object.assign(window, { addEventListener });
  Object.assign(vi, { waitFor });
  Object.assign(URL, { createObjectURL, revokeObjectURL });
  // Removes the history entries that are ahead of the current one.
  window.history.pushState(null, '', '/');
  document.head.replaceChildren();
  document.body.replaceChildren();
  vi.resetModules();
});
