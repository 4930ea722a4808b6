'use strict';
// Replaces the `electron` module where its binary cannot be downloaded, using Debian's Chromium. Contains only what the
// host and its crash reporter use; everything else throws an error that names this file.
const { EventEmitter } = require('node:events');
const http = require('node:http');
const https = require('node:https');
const { app } = require('./app.cjs');
const { BrowserWindow } = require('./browser-window.cjs');
const desktop = require('./desktop.cjs');
const { Session } = require('./session.cjs');
const { WebContents } = require('./web-contents.cjs');

/** These modules cannot be used before the app is ready. */
const onceReady = (name, module) =>
  new Proxy(module, {
    get(target, member) {
      if (!app.isReady()) throw new Error(`${name}.${String(member)} cannot be used before the app is ready`);
      return target[member];
    },
  });

const api = {
  ...desktop,
  dialog: onceReady('dialog', desktop.dialog),
  app,
  BrowserWindow,
  session: onceReady('session', Session),
  webContents: WebContents,
  protocol: {
    registerSchemesAsPrivileged() {
      if (app.isReady()) throw new Error('Schemes must be registered before the app is ready');
    },
  },
  // Used by the crash reporter.
  net: {
    request: ({ partition: _partition, ...options }) =>
      (options.protocol === 'https:' ? https : http).request(options),
  },
  crashReporter: {
    start() {},
    addExtraParameter() {},
    removeExtraParameter() {},
    getLastCrashReport: () => null,
  },
  screen: onceReady(
    'screen',
    Object.assign(new EventEmitter(), {
      getPrimaryDisplay: () => ({ size: {}, scaleFactor: 1 }),
      getAllDisplays: () => [{ workArea: { width: 1600, height: 1200 } }],
    }),
  ),
  powerMonitor: new EventEmitter(),
  autoUpdater: new EventEmitter(),
};

module.exports = new Proxy(api, {
  get(target, name) {
    if (name in target || typeof name === 'symbol' || name === '__esModule' || name === 'default')
      return target[name];
    throw new Error(`electron.${name} is not in the stand-in yet: add it to ${__filename}`);
  },
});
