'use strict';
// Sessions (partitions). Each one is a Chromium profile; without "persist:" it starts empty.
const { EventEmitter } = require('node:events');
const fs = require('node:fs');
const path = require('node:path');
const { app } = require('./app.cjs');
const { profiles } = require('./chromium.cjs');
const { state, createEvent } = require('./shared.cjs');

// Always granted, because the stand-in itself needs them: it uses web notifications and local addresses.
const GRANTED = ['notifications', 'local_network_access', 'loopback_network', 'local_network'];
/** Permissions that the host decides for each page: Electron's names, and those of Chromium. */
const ASKED = {
  'clipboard-sanitized-write': ['clipboard-write'],
  'clipboard-read': ['clipboard-read'],
  media: ['camera', 'microphone'],
  geolocation: ['geolocation'],
};
const SAME_SITE = { no_restriction: 'None', lax: 'Lax', strict: 'Strict' };
const fromChromium = ({ expires, session, sameSite, ...cookie }) => ({
  ...cookie,
  session,
  sameSite: Object.keys(SAME_SITE).find((name) => SAME_SITE[name] === sameSite) ?? 'unspecified',
  ...(session ? {} : { expirationDate: expires }),
});

/** Reports only changes made by the host, not those of pages. */
class Cookies extends EventEmitter {
  constructor(session) {
    super();
    this.session = session;
  }
  async get({ name } = {}) {
    const { cookies } = await this.session.send('Storage.getCookies');
    return cookies.filter((cookie) => !name || cookie.name === name).map(fromChromium);
  }
  async set({ url, expirationDate, sameSite, ...cookie }) {
    const values = { url, ...cookie, expires: expirationDate, sameSite: SAME_SITE[sameSite] };
    await this.session.send('Storage.setCookies', { cookies: [JSON.parse(JSON.stringify(values))] });
    const [written] = await this.get({ name: cookie.name });
    if (!written) throw new Error('Failed to set cookie');
    this.emit('changed', createEvent(), written, 'explicit', false);
  }
}

class Session extends EventEmitter {
  static get defaultSession() {
    return Session.fromPartition('');
  }
  static fromPartition(name) {
    if (!state.sessions.has(name)) {
      state.sessions.set(name, new Session(name));
      app.emit('session-created', state.sessions.get(name));
    }
    return state.sessions.get(name);
  }

  handlers = new Map();
  protocol = { handle: (scheme, answer) => void this.handlers.set(scheme, answer) };
  cookies = new Cookies(this);

  constructor(partition) {
    super();
    const [, persistent] = /^persist:(.*)$/.exec(partition) ?? [];
    this.profile = persistent
      ? `persist-${encodeURIComponent(persistent)}`
      : `memory-${encodeURIComponent(partition)}`;
    if (!partition) this.profile = 'Default';
    const folder = path.join(profiles(), this.profile);
    const preferences = path.join(folder, 'Preferences');
    if (fs.existsSync(preferences)) return;
    fs.mkdirSync(folder, { recursive: true });
    const values = Object.fromEntries(GRANTED.map((name) => [name, 1]));
    fs.writeFileSync(preferences, JSON.stringify({ profile: { default_content_setting_values: values } }));
  }
  window() {
    return [...state.windows].find(({ webContents }) => webContents.session === this);
  }
  async send(method, params) {
    const window = this.window();
    if (!window) throw new Error('stand-in: this needs an open window of the session');
    await window.webContents.opened;
    return window.webContents.send_(method, params);
  }
  /** A session without an open window keeps its data, because Chromium reaches it only through a window. */
  async clearStorageData() {
    if (!this.window()) return;
    await this.send('Storage.clearCookies');
    await this.send('Storage.clearDataForOrigin', { origin: '*', storageTypes: 'all' });
  }
  async clearCache() {
    if (!this.window()) return;
    await this.send('Network.clearBrowserCache');
  }
  async closeAllConnections() {}

  setPermissionCheckHandler(handler) {
    this.permissionCheck = handler;
  }
  setPermissionRequestHandler(handler) {
    this.permissionRequest = handler;
  }
  /** Asks the host once per loaded page, instead of on each request. */
  async decidePermissions(contents, origin) {
    if (!/^https?:/.test(origin)) return;
    const { browserContextId } = contents;
    for (const [permission, names] of Object.entries(ASKED)) {
      let granted = this.permissionCheck?.(contents, permission, origin, {}) ?? true;
      // Without a handler, Electron grants all requests.
      if (!granted && !this.permissionRequest) granted = true;
      else if (!granted) this.permissionRequest(contents, permission, (answer) => (granted = answer), {});
      for (const name of names) {
        const setting = granted ? 'granted' : 'denied';
        const decision = { permission: { name }, setting, origin, browserContextId };
        await this.sendToProfile('Browser.setPermission', decision);
      }
    }
  }

  /** Sends a command to a profile. Retries, because Chromium accepts its id only after one of its windows was active. */
  async sendToProfile(method, params) {
    for (let tries = 0; tries < 40; tries += 1) {
      const sent = state.browser.send(method, params);
      if (
        await sent.then(
          () => true,
          () => false,
        )
      )
        return;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    console.error(`stand-in: ${method} found no profile`);
  }
  async watchDownloads(browserContextId) {
    if (this.watched) return;
    this.watched = true;
    const downloadPath = path.join(profiles(), 'downloading');
    fs.mkdirSync(downloadPath, { recursive: true });
    const behavior = { browserContextId, behavior: 'allowAndName', downloadPath, eventsEnabled: true };
    await this.sendToProfile('Browser.setDownloadBehavior', behavior);
  }
}

module.exports = { Session };
