'use strict';
// The `app` module: startup, single-instance lock and quitting.
const { spawn } = require('node:child_process');
const { createHash } = require('node:crypto');
const { EventEmitter } = require('node:events');
const { existsSync } = require('node:fs');
const net = require('node:net');
const os = require('node:os');
const path = require('node:path');
const codec = require('./codec.cjs');
const { state, createEvent } = require('./shared.cjs');

let resolveReady;
const ready = new Promise((resolve) => {
  resolveReady = resolve;
});
const switches = { 'disable-features': 'Translate' };
const folders = {};
let toldFirst = Promise.resolve();

const app = Object.assign(new EventEmitter(), {
  isPackaged: false,
  commandLine: {
    appendSwitch(name, value = '') {
      switches[name] = name.endsWith('-features') && switches[name] ? `${switches[name]},${value}` : value;
    },
  },
  whenReady: () => ready,
  isReady: () => state.browser !== undefined,
  getName: () => app.name,
  setName(name) {
    app.name = name;
  },
  getVersion: () => app.version,
  getAppPath: () => app.path,
  getPath(name) {
    const known = {
      home: os.homedir(),
      downloads: path.join(os.homedir(), 'Downloads'),
      exe: process.execPath,
    };
    return folders[name] ?? known[name] ?? path.join(os.homedir(), '.config', app.name);
  },
  setPath(name, folder) {
    if (!existsSync(folder)) throw new Error('Failed to set path');
    folders[name] = folder;
  },
  getAppMetrics: () => [],
  getGPUInfo: async () => ({}),

  requestSingleInstanceLock() {
    // An abstract socket serves as lock and as connection, and is released with its process; listen() binds synchronously.
    const address = `\0${createHash('sha1').update(app.getPath('userData')).digest('hex')}`;
    const server = net.createServer((socket) => {
      let text = '';
      socket.on('data', (data) => (text += data));
      socket.on('end', () => app.emit('second-instance', createEvent(), ...codec.decode(text)));
    });
    server.on('error', () => {}).listen(address);
    if (server.listening) {
      server.unref();
      return true;
    }
    toldFirst = new Promise((resolve) => {
      const socket = net.connect(address, () => socket.end(codec.encode([process.argv, process.cwd()])));
      socket.on('close', resolve).on('error', resolve);
    });
    return false;
  },

  relaunch() {
    process.on('exit', () => {
      spawn(process.execPath, process.argv, { detached: true, stdio: 'ignore' }).unref();
    });
  },
  quit() {
    if (state.quitting) return;
    const event = createEvent();
    app.emit('before-quit', event);
    if (event.defaultPrevented) return;
    state.quitting = true;
    if (!state.windows.size) app.ended();
    for (const window of state.windows) window.close();
  },
  /** Called when the last window has closed while quitting. */
  ended() {
    setImmediate(() => {
      const event = createEvent();
      app.emit('will-quit', event);
      if (event.defaultPrevented) {
        state.quitting = false;
        return;
      }
      void toldFirst.then(() => app.exit(0));
    });
  },
  async exit(code = 0) {
    state.quitting = true;
    if (state.browser) {
      const ended = new Promise((resolve) => state.browser.once('exit', resolve));
      state.browser.send('Browser.close').catch(() => {});
      await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, 3000))]);
    }
    app.emit('quit', createEvent(), code);
    process.exit(code);
  },
});

// The client detects its host by "Electron/" in the user agent.
let userAgent;
Object.defineProperty(app, 'userAgentFallback', {
  get: () =>
    userAgent ??
    `Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) ${app.name}/${app.version} Chrome/150.0.0.0 Electron/45.8.2 Safari/537.36`,
  set: (text) => {
    userAgent = text;
  },
});

module.exports = { app, resolveReady, switches };
