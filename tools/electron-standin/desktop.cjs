'use strict';
// Electron's smaller modules: IPC, shell, clipboard, dialogs, notifications and menus.
const { spawn, spawnSync } = require('node:child_process');
const { EventEmitter } = require('node:events');
const path = require('node:path');
const { state, createEvent } = require('./shared.cjs');

const ipcMain = Object.assign(new EventEmitter(), {
  handlers: new Map(),
  handle(channel, handler) {
    if (ipcMain.handlers.has(channel)) throw new Error(`A second handler for '${channel}'`);
    ipcMain.handlers.set(channel, handler);
  },
});

const shell = {
  openExternal: (url) =>
    new Promise((resolve, reject) => {
      const opener = spawn('xdg-open', [url], { stdio: 'ignore', detached: true });
      opener.on('spawn', resolve).on('error', reject).unref();
    }),
};

const xclip = (args, options) =>
  spawnSync('xclip', ['-selection', 'clipboard', ...args], { encoding: 'utf8', ...options });
const clipboard = {
  readText: async () => xclip(['-o'], { stdio: ['ignore', 'pipe', 'ignore'] }).stdout ?? '',
  writeText: async (input) => void xclip(['-i'], { input, stdio: ['pipe', 'ignore', 'ignore'] }),
};

/** Dialogs are not shown. They return the last button, or a path in the downloads folder. Tests can replace them. */
const dialog = {
  showMessageBoxSync(_window, { message, buttons }) {
    console.error(`stand-in: "${message}" was answered with "${buttons.at(-1)}"`);
    return buttons.length - 1;
  },
  showMessageBox: async (...parameters) => ({
    response: dialog.showMessageBoxSync(null, parameters.at(-1)),
    checkboxChecked: false,
  }),
  showSaveDialog: async ({ defaultPath }) => {
    const { app } = require('./app.cjs');
    return { canceled: false, filePath: path.join(app.getPath('downloads'), path.basename(defaultPath)) };
  },
};

/** Shown through the first page, because web notifications of Chromium need no desktop service. */
class Notification extends EventEmitter {
  constructor(options) {
    super();
    this.options = options;
  }
  static isSupported() {
    return true;
  }
  show() {
    const { title, ...options } = this.options;
    const [window] = state.windows;
    const shown = window?.webContents.executeJavaScript(
      `new Promise((resolve) => {
        const shown = new Notification(${JSON.stringify(title)}, ${JSON.stringify(options)});
        (globalThis.shownByHost ??= new Set()).add(shown);
        for (const name of ['click', 'close', 'error']) shown.addEventListener(name, () => resolve(name));
      })`,
    );
    shown?.then((what) => this.emit(what === 'error' ? 'failed' : what, createEvent())).catch(() => {});
  }
}

const Menu = {
  setApplicationMenu() {},
  buildFromTemplate: (items) => ({ items, popup() {} }),
};

module.exports = { ipcMain, shell, clipboard, dialog, Notification, Menu };
