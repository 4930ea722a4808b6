'use strict';
// Sessions (partitions): each is a Chromium profile; one without "persist:" starts empty at every run.
const { EventEmitter } = require('node:events');
const fs = require('node:fs');
const path = require('node:path');
const { app } = require('./app.cjs');
const { profiles } = require('./chromium.cjs');
const { state, createEvent } = require('./shared.cjs');

// Needed by the stand-in itself, whatever the host says: its notifications are the page's, and so are its addresses.
const GRANTED = ['notifications', 'local_network_access', 'loopback_network', 'local_network'];
/** What the host is asked about for each page: Electron's names, and Chromium's. */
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

/** Reports the changes that the host makes itself, not those of pages. */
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
    const wanted = { url, ...cookie, expires: expirationDate, sameSite: SAME_SITE[sameSite] };
    await this.session.send('Storage.setCookies', { cookies: [JSON.parse(JSON.stringify(wanted))] });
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
    const [, kept] = /^persist:(.*)$/.exec(partition) ?? [];
    this.profile = kept ? `persist-${encodeURIComponent(kept)}` : `memory-${encodeURIComponent(partition)}`;
    if (!partition) this.profile = 'Default';
    const folder = path.join(profiles(), this.profile);
    const preferences = path.join(folder, 'Preferences');
    if (fs.existsSync(preferences)) return;
    fs.mkdirSync(folder, { recursive: true });
    const values = Object.fromEntries(GRANTED.map((name) => [name, 1]));
    fs.writeFileSync(preferences, JSON.stringify({ profile: { default_content_setting_values: values } }));
  }
  async send(method, params) {
    const window = [...state.windows].find(({ webContents }) => webContents.session === this);
    if (!window) throw new Error('stand-in: this needs an open window of the session');
    await window.webContents.opened;
    return window.webContents.send_(method, params);
  }
  async clearStorageData() {
    await this.send('Storage.clearCookies');
    await this.send('Storage.clearDataForOrigin', { origin: '*', storageTypes: 'all' });
  }
  async clearCache() {
    await this.send('Network.clearBrowserCache');
  }
  async closeAllConnections() {}

  setPermissionCheckHandler(handler) {
    this.permissionCheck = handler;
  }
  setPermissionRequestHandler(handler) {
    this.permissionRequest = handler;
  }
  /** Asks the host once for each page that has loaded, instead of whenever the page asks. */
  async decidePermissions(contents, origin) {
    if (!/^https?:/.test(origin)) return;
    const { browserContextId } = contents;
    for (const [permission, names] of Object.entries(ASKED)) {
      let granted = this.permissionCheck?.(contents, permission, origin, {}) ?? true;
      // Without a handler Electron grants whatever a page asks for.
      if (!granted && !this.permissionRequest) granted = true;
      else if (!granted) this.permissionRequest(contents, permission, (answer) => (granted = answer), {});
      for (const name of names) {
        const setting = granted ? 'granted' : 'denied';
        const decision = { permission: { name }, setting, origin, browserContextId };
        await this.sendToProfile('Browser.setPermission', decision);
      }
    }
  }

  /** Chromium knows a profile by its id only once a window of it was active. */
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
