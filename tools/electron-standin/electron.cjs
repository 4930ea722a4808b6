'use strict';
// Stands in for the `electron` module where Electron's binary cannot be had: the same calls, on Debian's Chromium.
// Holds only what our host uses; anything else throws, naming this file.
const { createHash } = require('node:crypto');
const { EventEmitter } = require('node:events');
const { spawn, spawnSync } = require('node:child_process');
const fs = require('node:fs'),
  net = require('node:net'),
  os = require('node:os'),
  path = require('node:path');
const { pathToFileURL } = require('node:url');
const { Cdp } = require('./cdp.cjs');
const codec = require('./codec.js');

const CHROMIUM = process.env.STANDIN_CHROMIUM ?? '/usr/lib/chromium/chromium';
const WORLD = 'preload',
  BINDING = '__toHost',
  TOKEN = '__bridge' + Math.random().toString(36).slice(2);
const PAGE = ['codec.js', 'page.js'].map((f) => fs.readFileSync(path.join(__dirname, f), 'utf8')).join('\n');
const event = (details) => ({
  ...details,
  defaultPrevented: false,
  preventDefault() {
    this.defaultPrevented = true;
  },
});
const later = (f) => setImmediate(f);

// ---- app -----------------------------------------------------------------------------------------------------------
let cdp,
  quitting = false,
  resolveReady;
const ready = new Promise((r) => {
    resolveReady = r;
  }),
  switches = { 'disable-features': 'Translate' },
  dirs = {},
  busy = new Set();
const app = Object.assign(new EventEmitter(), {
  name: 'app',
  isPackaged: false,
  commandLine: {
    appendSwitch: (k, v = '') => {
      k.endsWith('-features') && switches[k] ? (switches[k] += ',' + v) : (switches[k] = v);
    },
    hasSwitch: (k) => k in switches,
    getSwitchValue: (k) => switches[k] ?? '',
  },
  whenReady: () => ready,
  isReady: () => !!cdp,
  getName: () => app.name,
  setName: (n) => {
    app.name = n;
  },
  getVersion: () => app.version,
  getAppPath: () => app.path,
  getLocale: () => Intl.DateTimeFormat().resolvedOptions().locale,
  setAppUserModelId() {},
  setAsDefaultProtocolClient: () => true,
  getPath: (k) =>
    dirs[k] ??
    {
      home: os.homedir(),
      temp: os.tmpdir(),
      downloads: path.join(os.homedir(), 'Downloads'),
      exe: process.execPath,
      appData: process.env.XDG_CONFIG_HOME ?? path.join(os.homedir(), '.config'),
    }[k] ??
    path.join(app.getPath('appData'), app.name),
  setPath: (k, v) => {
    dirs[k] = v;
  },
  requestSingleInstanceLock(data) {
    // An abstract socket is lock and line in one, and ends with its process; listen() binds before it returns.
    const address = '\0' + createHash('sha1').update(app.getPath('userData')).digest('hex');
    const server = net.createServer((s) => {
      let text = '';
      s.on('data', (d) => (text += d)).on('end', () =>
        app.emit('second-instance', event(), ...codec.decode(text)),
      );
    });
    server.on('error', () => {}).listen(address);
    if (server.listening) {
      server.unref();
      return true;
    }
    busy.add(
      new Promise((r) => {
        const s = net.connect(address, () => s.end(codec.encode([process.argv, process.cwd(), data])));
        s.on('close', r).on('error', r);
      }),
    );
    return false;
  },
  quit() {
    if (quitting) return;
    const e = event();
    app.emit('before-quit', e);
    if (e.defaultPrevented) return;
    quitting = true;
    for (const w of BrowserWindow.getAllWindows()) w.close();
    later(async () => {
      if (BrowserWindow.getAllWindows().length) {
        quitting = false;
        return;
      }
      app.emit('will-quit', event());
      await Promise.all(busy);
      app.exit(0);
    });
  },
  async exit(code = 0) {
    if (cdp)
      await Promise.race([
        cdp.send('Browser.close').then(
          () => new Promise((r) => cdp.once('exit', r)),
          () => {},
        ),
        new Promise((r) => setTimeout(r, 3000)),
      ]);
    app.emit('quit', event(), code);
    process.exit(code);
  },
  focus() {
    BrowserWindow.getAllWindows()[0]?.focus();
  },
  dock: undefined,
});

async function start() {
  // called by the `electron` command once the main script has run
  if (quitting) return;
  if (!process.env.DISPLAY) await ownDisplay();
  const profiles = path.join(app.getPath('userData'), 'chromium');
  fs.mkdirSync(profiles, { recursive: true });
  for (const d of fs.readdirSync(profiles))
    if (d.startsWith('memory-')) fs.rmSync(path.join(profiles, d), { recursive: true });
  Session.defaultSession; // its preferences must be there before Chromium reads them
  const browser = new Cdp(CHROMIUM, [
    ...flags(),
    '--no-startup-window',
    ...Object.entries(switches).map(([k, v]) => (v ? `--${k}=${v}` : `--${k}`)),
  ]);
  browser.on('exit', () => {
    if (!quitting) process.exit(1);
  });
  browser.on('Target.attachedToTarget', (p, parent) => onTarget(p, parent).catch(() => {})); // it may close while it opens
  browser.on('Browser.downloadWillBegin', onDownload).on('Browser.downloadProgress', onDownloadProgress);
  await browser.send('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
  });
  cdp = browser;
  resolveReady();
  app.emit('ready', event(), {});
}
async function ownDisplay() {
  // a screen and a window manager that end with this process
  const run = (cmd, args, stdio) => spawn('setpriv', ['--pdeathsig', 'KILL', cmd, ...args], { stdio });
  const x = run(
    'Xvfb',
    ['-displayfd', '1', '-screen', '0', '1600x1200x24', '-nolisten', 'tcp'],
    ['ignore', 'pipe', 'ignore'],
  );
  process.env.DISPLAY =
    ':' +
    String(
      await new Promise((r, no) => {
        x.stdout.once('data', r);
        x.on('error', no).on('exit', () => no(new Error('no Xvfb')));
      }),
    ).trim();
  console.error(`stand-in: windows are on display ${process.env.DISPLAY}`);
  run('openbox', ['--config-file', path.join(__dirname, 'openbox.xml')], 'ignore');
}
const flags = () => [
  `--user-data-dir=${path.join(app.getPath('userData'), 'chromium')}`,
  '--no-first-run',
  '--test-type',
  '--password-store=basic',
  '--disable-component-update',
  '--disable-background-networking',
  '--disable-sync',
  '--user-agent=Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/150.0.0.0 Electron/45.8.2 Safari/537.36',
  ...(process.getuid() === 0 ? ['--no-sandbox'] : []),
];

// ---- sessions (partitions): each is a Chromium profile; one without "persist:" starts empty at every run -------------------
const sessions = new Map(),
  ALLOWED = [
    'notifications',
    'clipboard',
    'media_stream_mic',
    'media_stream_camera',
    'local_network_access',
    'loopback_network',
    'local_network',
  ];
class Session extends EventEmitter {
  constructor(partition) {
    super();
    this.profile = !partition
      ? 'Default'
      : partition.startsWith('persist:')
        ? 'persist-' + encodeURIComponent(partition.slice(8))
        : 'memory-' + encodeURIComponent(partition);
    this.handlers = new Map();
    this.protocol = {
      handle: (scheme, f) => this.handlers.set(scheme, f),
      unhandle: (s) => this.handlers.delete(s),
      isProtocolHandled: (s) => this.handlers.has(s),
    };
    this.cookies = {
      get: async (f = {}) =>
        (await this.cdp('Storage.getCookies')).cookies.filter(
          (c) => (!f.name || c.name === f.name) && (!f.domain || c.domain.endsWith(f.domain)),
        ),
    };
    // Electron grants pages every permission unless told otherwise.
    const dir = path.join(app.getPath('userData'), 'chromium', this.profile),
      prefs = path.join(dir, 'Preferences');
    if (!fs.existsSync(prefs)) {
      fs.mkdirSync(dir, { recursive: true });
      fs.writeFileSync(
        prefs,
        JSON.stringify({
          profile: { default_content_setting_values: Object.fromEntries(ALLOWED.map((k) => [k, 1])) },
        }),
      );
    }
  }
  static fromPartition(name) {
    if (!sessions.has(name)) sessions.set(name, new Session(name));
    return sessions.get(name);
  }
  static get defaultSession() {
    return Session.fromPartition('');
  }
  setPermissionRequestHandler() {}
  async closeAllConnections() {}
  setPermissionCheckHandler() {}
  cdp(...a) {
    const wc = WebContents.getAllWebContents().find((w) => w.session === this && w.sessionId);
    if (!wc) throw new Error('stand-in: this needs an open window of the session');
    return wc.cdp(...a);
  }
  async clearStorageData() {
    await this.cdp('Storage.clearCookies');
    await this.cdp('Storage.clearDataForOrigin', { origin: '*', storageTypes: 'all' });
  }
  async watchDownloads(browserContextId) {
    if (this.watched) return;
    this.watched = true;
    const downloadPath = path.join(app.getPath('userData'), 'downloading');
    fs.mkdirSync(downloadPath, { recursive: true });
    for (let i = 0; i < 40; i++) {
      // Chromium knows a profile by its id only once a window of it was active
      if (
        await cdp
          .send('Browser.setDownloadBehavior', {
            browserContextId,
            behavior: 'allowAndName',
            downloadPath,
            eventsEnabled: true,
          })
          .then(
            () => true,
            () => false,
          )
      )
        return;
      await new Promise((r) => setTimeout(r, 50));
    }
    console.error('stand-in: downloads are not reported');
  }
}

// ---- custom schemes: served under an https address that never reaches the network, shown to the host as its own -------
const real = (url) =>
  url.replace(/^([a-z][\w+.-]*):\/\/([^/]+)/i, (all, scheme, host) =>
    [...sessions.values()].some((s) => s.handlers.has(scheme)) ? `https://${host}.${scheme}.localhost` : all,
  );
const shown = (url) => url.replace(/^https:\/\/([^/]+)\.([\w+-]+)\.localhost(?=\/|$)/, '$2://$1');

// ---- windows -------------------------------------------------------------------------------------------------------
let serial = 0;
const opening = new Map(),
  owners = new Map(); // by the session of a page or of a frame in it

async function onTarget({ sessionId, targetInfo: t, waitingForDebugger }, parentSession) {
  const go = () => waitingForDebugger && cdp_('Runtime.runIfWaitingForDebugger', {}, sessionId);
  const wc = t.type === 'page' && opening.get(decodeURIComponent(t.url).match(/#?(w\d+)$/)?.[1]);
  if (wc) await wc.attached(sessionId, t);
  const owner = wc || owners.get(parentSession);
  if (owner) {
    // a foreign frame has a process and a session of its own; its new-window requests count too
    owners.set(sessionId, owner);
    cdp_('Page.enable', {}, sessionId);
    cdp_(
      'Target.setAutoAttach',
      { autoAttach: true, waitForDebuggerOnStart: true, flatten: true },
      sessionId,
    );
    cdp.on('Page.windowOpen', (p, s) => s === sessionId && owner.newWindow(p));
  }
  go();
}
const cdp_ = (...a) => cdp.send(...a).catch(() => {});

class WebContents extends EventEmitter {
  constructor(window, prefs) {
    super();
    this.window = window;
    this.id = ++serial;
    this.prefs = prefs;
    this.url = '';
    this.session = prefs.session ?? Session.fromPartition(prefs.partition ?? '');
    app.emit('web-contents-created', event(), this);
    const name = 'w' + this.id;
    this.opened = new Promise((r) => {
      opening.set(name, Object.assign(this, { isOpen: r }));
    });
    const page = `data:text/html,<!--${window.options.frame ? '' : 'frameless'}${window.options.modal ? 'modal' : ''}-->#${name}`;
    spawn(CHROMIUM, [...flags(), `--profile-directory=${this.session.profile}`, `--app=${page}`], {
      stdio: 'ignore',
    });
  }
  cdp(method, params) {
    return cdp.send(method, params, this.sessionId);
  }
  async attached(sessionId, target) {
    this.sessionId = sessionId;
    this.targetId = target.targetId;
    const on = (m, f) => cdp.on(m, (p, s) => s === sessionId && f(p));
    on('Runtime.bindingCalled', (p) => this.fromPage(codec.decode(p.payload)));
    on('Runtime.executionContextCreated', ({ context: c }) => {
      if (c.name === WORLD && c.auxData.frameId === this.targetId) this.world = c.uniqueId;
    });
    on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return;
      this.url = shown(frame.url);
      if (!this.url.startsWith('data:text/html,<!--')) {
        this.emit('did-navigate', event(), this.url, 200, '');
      }
    });
    on('Page.navigatedWithinDocument', (p) => {
      if (p.frameId === this.targetId) {
        this.url = shown(p.url);
        this.emit('did-navigate-in-page', event(), this.url, true);
      }
    });
    on('Page.domContentEventFired', () => this.emit('dom-ready', event()));
    on('Page.loadEventFired', () => {
      if (this.url.startsWith('data:text/html,<!--')) return;
      this.emit('did-finish-load', event());
      if (!this.painted) {
        this.painted = true;
        this.window.emit('ready-to-show', event());
      }
    });
    on('Fetch.requestPaused', (p) =>
      this.request(p).catch((e) => {
        if (process.env.STANDIN_DEBUG) console.error('stand-in:', e);
      }),
    );
    on('Inspector.targetCrashed', () => this.emit('render-process-gone', event(), { reason: 'crashed' }));
    cdp.on('Target.detachedFromTarget', (p) => p.sessionId === sessionId && this.window.closedByUser());
    const preload = this.prefs.preload ? fs.readFileSync(this.prefs.preload, 'utf8') : '';
    const top = (body) =>
      `if (window === top && !location.href.startsWith('data:text/html,<!--')) { ${PAGE}\n${body} }`;
    const wait = [
      this.cdp('Runtime.addBinding', { name: BINDING, executionContextName: WORLD }),
      this.cdp('Page.addScriptToEvaluateOnNewDocument', { source: top(`joinWorlds('main', '${TOKEN}');`) }),
      this.cdp('Page.addScriptToEvaluateOnNewDocument', {
        worldName: WORLD,
        source: top(
          `startPreload('${TOKEN}', '${BINDING}', ${JSON.stringify({ frame: this.window.options.frame, argv: this.prefs.additionalArguments ?? [] })}, (require, module, exports, process) => {${preload}\n});`,
        ),
      }),
      this.cdp('Page.enable'),
      this.cdp('Runtime.enable'),
      this.cdp('Fetch.enable', {
        patterns: [
          { urlPattern: 'https://*.localhost/*' },
          { resourceType: 'Document' },
          { resourceType: 'Document', requestStage: 'Response' },
        ],
      }),
    ];
    await Promise.all(wait);
    await this.window.attached();
    this.isOpen();
    this.session.watchDownloads(target.browserContextId);
  }
  // Every document passes here: our own schemes are answered, navigations reported (and refused if the host says so), and
  // new windows forbidden by a sandbox without allow-popups, which still makes Chromium report them (Page.windowOpen).
  async request(p) {
    const { requestId, request } = p,
      url = shown(request.url),
      main = p.resourceType === 'Document' && p.frameId === this.targetId;
    const noPopups = {
      name: 'content-security-policy',
      value:
        'sandbox allow-scripts allow-same-origin allow-forms allow-modals allow-downloads allow-pointer-lock allow-presentation allow-storage-access-by-user-activation allow-top-navigation allow-top-navigation-to-custom-protocols',
    };
    const refuse = () => this.cdp('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    if (p.responseErrorReason) return this.cdp('Fetch.continueRequest', { requestId });
    if (p.responseStatusCode) {
      const to = p.responseHeaders?.find((h) => h.name.toLowerCase() === 'location')?.value;
      if (main && to && p.responseStatusCode >= 300 && p.responseStatusCode < 400) {
        const next = shown(new URL(to, request.url).href),
          e = event({ url: next });
        this.emit('will-redirect', e, next);
        if (e.defaultPrevented) return refuse();
        return this.cdp('Fetch.continueRequest', { requestId });
      }
      return this.cdp('Fetch.continueResponse', {
        requestId,
        responseCode: p.responseStatusCode,
        responseHeaders: [...(p.responseHeaders ?? []), noPopups],
      });
    }
    if (main && !p.redirectedRequestId && this.expected !== request.url) {
      const e = event({ url });
      this.emit('will-navigate', e, url);
      if (e.defaultPrevented) return refuse();
    }
    const scheme = url.split(':')[0],
      handler = url !== request.url && this.session.handlers.get(scheme);
    if (!handler) return this.cdp('Fetch.continueRequest', { requestId });
    const body = request.hasPostData
      ? Buffer.concat((request.postDataEntries ?? []).map((e) => Buffer.from(e.bytes ?? '', 'base64')))
      : undefined;
    const r = await handler(
      new Request(url, { method: request.method, headers: request.headers, body }),
    ).catch((e) => new Response(String(e), { status: 500 }));
    await this.cdp('Fetch.fulfillRequest', {
      requestId,
      responseCode: r.status,
      responseHeaders: [
        ...[...r.headers].map(([name, value]) => ({ name, value })),
        ...(p.resourceType === 'Document' ? [noPopups] : []),
      ],
      body: Buffer.from(await r.arrayBuffer()).toString('base64'),
    });
  }
  async fromPage({ type, url, data }) {
    const e = Object.assign(event(), {
      sender: this,
      senderFrame: { url: shown(url), origin: shown(new URL(url).origin), parent: null },
      reply: (...a) => this.send(...a),
    });
    if (type === 'send') {
      const [channel, args] = data;
      this.emit('ipc-message', e, channel, ...args);
      ipcMain.emit(channel, e, ...args);
    } else if (type === 'invoke') {
      const [id, channel, args] = data,
        h = ipcMain.handlers.get(channel);
      try {
        if (!h) throw new Error(`No handler registered for '${channel}'`);
        this.post('ok', id, await h(e, ...args));
      } catch (err) {
        this.post('failed', id, `Error invoking remote method '${channel}': ${err}`);
      }
    } else if (type === 'drag') this.window.drag(...data);
    else if (type === 'window') this.window.refresh(data[0]);
  }
  post(...m) {
    const text = codec.encode(m);
    this.cdp('Runtime.evaluate', {
      expression: `__fromHost(${JSON.stringify(text)})`,
      uniqueContextId: this.world,
    });
  }
  send(channel, ...args) {
    if (this.world) this.post('event', channel, args);
  }
  newWindow(p) {
    const r = this.openHandler?.({
      url: shown(p.url),
      frameName: p.windowName,
      features: p.windowFeatures.join(),
      disposition: 'new-window',
    });
    if (r?.action !== 'deny') console.error(`stand-in: only { action: 'deny' } is known; refused ${p.url}`);
  }
  setWindowOpenHandler(f) {
    this.openHandler = f;
  }
  getType() {
    return 'window';
  }
  getURL() {
    return this.url;
  }
  isDestroyed() {
    return this.window.isDestroyed();
  }
  async executeJavaScript(code, userGesture) {
    await this.opened;
    const r = await this.cdp('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
      returnByValue: true,
      userGesture,
    });
    if (r.exceptionDetails) throw new Error(r.exceptionDetails.exception?.description);
    return r.result.value;
  }
  reload() {
    this.expected = real(this.url);
    this.cdp('Page.reload');
  }
  openDevTools() {}
  setZoomFactor() {}
  async capturePage() {
    const { data } = await this.cdp('Page.captureScreenshot');
    return { toPNG: () => Buffer.from(data, 'base64') };
  }
  close() {
    this.window.close();
  }
  static fromDevToolsTargetId(id) {
    return BrowserWindow.getAllWindows()
      .map((w) => w.webContents)
      .find((w) => w.targetId === id);
  }
  static getAllWebContents() {
    return BrowserWindow.getAllWindows().map((w) => w.webContents);
  }
}

const windows = new Set();
class BrowserWindow extends EventEmitter {
  constructor(options = {}) {
    super();
    if (!cdp) throw new Error('Cannot create BrowserWindow before app is ready');
    this.options = {
      width: 800,
      height: 600,
      minWidth: 0,
      minHeight: 0,
      frame: options.titleBarStyle ? false : true,
      ...options,
    };
    this.bounds = {
      left: options.x,
      top: options.y,
      width: this.options.width,
      height: this.options.height,
      windowState: 'normal',
    };
    this.visible = options.show !== false;
    this.title = options.title ?? '';
    windows.add(this);
    this.webContents = new WebContents(this, options.webPreferences ?? {});
    this.id = this.webContents.id;
    app.emit('browser-window-created', event(), this);
  }
  static getAllWindows() {
    return [...windows];
  }
  static getFocusedWindow() {
    return [...windows].find((w) => w.focused) ?? null;
  }
  static fromWebContents(wc) {
    return wc?.window ?? null;
  }
  static fromId(id) {
    return [...windows].find((w) => w.id === id) ?? null;
  }
  async attached() {
    this.windowId = (await this.webContents.cdp('Browser.getWindowForTarget')).windowId;
    const { width, height } = this.bounds,
      over = this.options.parent?.getBounds() ?? { x: 100, y: 60, width, height };
    const {
      left = Math.round(over.x + (over.width - width) / 2),
      top = Math.round(over.y + (over.height - height) / 2),
    } = this.bounds;
    await this.apply({ left, top, width, height });
    if (!this.visible) await this.apply({ windowState: 'minimized' });
    if (this.options.modal && this.options.parent) this.options.parent.block(this);
  }
  async apply(bounds) {
    Object.assign(this.bounds, bounds);
    await cdp_('Browser.setWindowBounds', { windowId: this.windowId, bounds });
    for (let i = 0; bounds.windowState && i < 20 && !this.isDestroyed(); i++) {
      // the window manager has the last word
      this.bounds =
        (await cdp_('Browser.getWindowBounds', { windowId: this.windowId }))?.bounds ?? this.bounds;
      if (this.bounds.windowState === bounds.windowState) break;
      await new Promise((r) => setTimeout(r, 25));
    }
    this.changed(this.bounds.windowState);
  }
  set(bounds) {
    Object.assign(this.bounds, bounds);
    this.webContents.opened.then(() => this.apply(bounds));
  }
  async loadURL(url) {
    const wc = this.webContents;
    await wc.opened;
    wc.expected = real(url);
    const done = new Promise((r) => wc.once('did-finish-load', r));
    const r = await wc.cdp('Page.navigate', { url: wc.expected });
    if (r.errorText) throw new Error(`${r.errorText.replace('net::', '')} loading '${url}'`);
    await done;
    wc.expected = undefined;
    wc.cdp('Page.resetNavigationHistory');
  }
  loadFile(file) {
    return this.loadURL(pathToFileURL(path.resolve(app.path, file)).href);
  }
  // state; what the window manager changes comes from the page's own events
  async refresh(why) {
    if (why === 'focus' || why === 'blur') {
      this.focused = why === 'focus';
      this.emit(why, event());
      return;
    }
    const { bounds } = (await cdp_('Browser.getWindowBounds', { windowId: this.windowId })) ?? {};
    if (!bounds) return;
    this.bounds = bounds;
    const { minWidth, minHeight } = this.options;
    if (bounds.windowState === 'normal' && (bounds.width < minWidth || bounds.height < minHeight))
      return this.apply({
        width: Math.max(bounds.width, minWidth),
        height: Math.max(bounds.height, minHeight),
      });
    this.changed(bounds.windowState);
    if (why === 'resize') this.emit('resize', event());
  }
  changed(now) {
    const was = this.told ?? 'normal';
    if (was === now) return;
    this.told = now;
    this.emit(
      now === 'normal'
        ? { minimized: 'restore', maximized: 'unmaximize', fullscreen: 'leave-full-screen' }[was]
        : { maximized: 'maximize', minimized: 'minimize', fullscreen: 'enter-full-screen' }[now],
      event(),
    );
  }
  minimize() {
    this.set({ windowState: 'minimized' });
  }
  maximize() {
    this.visible = true;
    this.set({ windowState: 'maximized' });
  }
  unmaximize() {
    this.set({ windowState: 'normal' });
  }
  restore() {
    this.set({ windowState: 'normal' });
  }
  setFullScreen(on) {
    this.set({ windowState: on ? 'fullscreen' : 'normal' });
  }
  isMinimized() {
    return this.visible && this.bounds.windowState === 'minimized';
  }
  isMaximized() {
    return this.bounds.windowState === 'maximized';
  }
  isFullScreen() {
    return this.bounds.windowState === 'fullscreen';
  }
  isVisible() {
    return this.visible && !this.isMinimized();
  }
  isFocused() {
    return !!this.focused;
  }
  isDestroyed() {
    return !windows.has(this);
  }
  show() {
    this.visible = true;
    this.focus();
    this.emit('show', event());
  }
  hide() {
    this.visible = false;
    this.set({ windowState: 'minimized' });
    this.emit('hide', event());
  }
  focus() {
    this.webContents.opened.then(async () => {
      if (this.bounds.windowState === 'minimized') await this.apply({ windowState: 'normal' });
      this.webContents.cdp('Page.bringToFront');
    });
  }
  getBounds() {
    const { left: x, top: y, width, height } = this.bounds;
    return { x, y, width, height };
  }
  getSize() {
    return [this.bounds.width, this.bounds.height];
  }
  setSize(width, height) {
    this.set({
      width: Math.max(width, this.options.minWidth),
      height: Math.max(height, this.options.minHeight),
    });
  }
  setBounds({ x, y, width, height }) {
    this.set(JSON.parse(JSON.stringify({ left: x, top: y, width, height })));
  }
  getMinimumSize() {
    return [this.options.minWidth, this.options.minHeight];
  }
  getTitle() {
    return this.title;
  }
  getParentWindow() {
    return this.options.parent ?? null;
  }
  setMenu() {}
  removeMenu() {}
  setMenuBarVisibility() {}
  setTitle(t) {
    this.title = t;
  }
  flashFrame() {}
  drag(what, x, y) {
    if (what === 'double') return this.isMaximized() ? this.unmaximize() : this.maximize();
    if (what === 'start') {
      this.dragFrom = { x: x - this.bounds.left, y: y - this.bounds.top };
      return;
    }
    if (this.bounds.windowState === 'normal')
      this.apply({ left: Math.round(x - this.dragFrom.x), top: Math.round(y - this.dragFrom.y) });
  }
  block(child) {
    this.webContents.cdp('Input.setIgnoreInputEvents', { ignore: true });
    child.once('closed', () => {
      if (!this.isDestroyed()) {
        this.webContents.cdp('Input.setIgnoreInputEvents', { ignore: false });
        this.focus();
      }
    });
  }
  close() {
    const e = event();
    this.emit('close', e);
    if (!e.defaultPrevented) this.destroy();
  }
  destroy() {
    this.webContents.opened.then(() => cdp_('Target.closeTarget', { targetId: this.webContents.targetId }));
    this.gone();
  }
  closedByUser() {
    if (!this.isDestroyed()) {
      this.emit('close', event());
      this.gone();
    }
  } // by then it is too late to refuse
  gone() {
    if (!windows.delete(this)) return;
    for (const w of windows) if (w.options.parent === this) w.destroy();
    this.webContents.emit('destroyed');
    this.emit('closed', event());
    if (!windows.size && !quitting)
      app.listenerCount('window-all-closed') ? app.emit('window-all-closed') : app.quit();
  }
}

// ---- the rest ------------------------------------------------------------------------------------------------------
const ipcMain = Object.assign(new EventEmitter(), {
  handlers: new Map(),
  handle(ch, f) {
    if (this.handlers.has(ch)) throw new Error(`Attempted to register a second handler for '${ch}'`);
    this.handlers.set(ch, f);
  },
  removeHandler(ch) {
    this.handlers.delete(ch);
  },
});
const shell = {
  openExternal: (url) =>
    new Promise((ok, no) =>
      spawn('xdg-open', [url], { stdio: 'ignore', detached: true }).on('spawn', ok).on('error', no).unref(),
    ),
  openPath: async (p) => {
    await shell.openExternal(p);
    return '';
  },
  showItemInFolder: (p) => {
    shell.openExternal(path.dirname(p));
  },
};
const xclip = (args, input) =>
  String(
    spawnSync('xclip', ['-selection', 'clipboard', ...args], {
      input,
      stdio: [input === undefined ? 'ignore' : 'pipe', input === undefined ? 'pipe' : 'ignore', 'ignore'],
    }).stdout ?? '',
  );
const clipboard = {
  readText: async () => xclip(['-o']),
  writeText: async (t) => {
    xclip(['-i'], t);
  },
};
const dialog = {
  // tests replace these, as they do with Electron itself
  showOpenDialog: async () => ({ canceled: true, filePaths: [] }),
  showSaveDialog: async () => ({ canceled: true, filePath: '' }),
  showMessageBox: async (...a) => ({ response: a.at(-1).defaultId ?? 0, checkboxChecked: false }),
  showErrorBox: (t, c) => console.error(t, c),
};
class Notification extends EventEmitter {
  // shown by a page, since Chromium's own notifications need no desktop service
  constructor(o) {
    super();
    this.o = o;
  }
  static isSupported() {
    return true;
  }
  async show() {
    const wc = [...windows].map((w) => w.webContents).find((w) => w.url && w.session.profile === 'Default');
    if (!wc) return;
    const kind = await wc
      .executeJavaScript(
        `new Promise(r => { const n = new Notification(${JSON.stringify(this.o.title)}, ${JSON.stringify({ body: this.o.body, silent: this.o.silent })}); (globalThis.__shown ??= new Set).add(n); n.onclick = () => r('click'); n.onclose = () => r('close'); n.onerror = () => r('failed'); })`,
      )
      .catch(() => 'close');
    this.emit(kind, event());
  }
  close() {}
}
const downloads = new Map();
function onDownload(p) {
  const wc =
    [...windows].map((w) => w.webContents).find((w) => w.targetId === p.frameId) ??
    [...windows][0]?.webContents;
  if (!wc || downloads.has(p.guid)) return;
  const item = Object.assign(new EventEmitter(), {
    savePath: '',
    received: 0,
    total: 0,
    state: 'progressing',
    getFilename: () => p.suggestedFilename,
    getURL: () => shown(p.url),
    setSavePath(s) {
      this.savePath = s;
    },
    getSavePath() {
      return this.savePath;
    },
    getReceivedBytes() {
      return this.received;
    },
    getTotalBytes() {
      return this.total;
    },
    getState() {
      return this.state;
    },
    cancel: () => cdp_('Browser.cancelDownload', { guid: p.guid }),
  });
  downloads.set(p.guid, item);
  const e = event();
  wc.session.emit('will-download', e, item, wc);
  if (e.defaultPrevented) item.cancel();
}
async function onDownloadProgress(p) {
  const item = downloads.get(p.guid);
  if (!item) return;
  item.received = p.receivedBytes;
  item.total = p.totalBytes;
  if (p.state === 'inProgress') return item.emit('updated', event(), 'progressing');
  downloads.delete(p.guid);
  const from = p.filePath || path.join(app.getPath('userData'), 'downloading', p.guid);
  item.state = p.state === 'completed' ? 'completed' : 'cancelled';
  if (item.state === 'completed') {
    const to = item.savePath || (await dialog.showSaveDialog({ defaultPath: item.getFilename() })).filePath;
    if (to) {
      fs.mkdirSync(path.dirname(to), { recursive: true });
      fs.copyFileSync(from, to);
    } else item.state = 'cancelled';
    fs.rmSync(from, { force: true });
  }
  item.emit('done', event(), item.state);
}

const api = {
  app,
  BrowserWindow,
  ipcMain,
  session: Session,
  shell,
  clipboard,
  dialog,
  Notification,
  webContents: WebContents,
  protocol: {
    registerSchemesAsPrivileged() {},
    handle: (...a) => Session.defaultSession.protocol.handle(...a),
  },
  Menu: { setApplicationMenu() {}, buildFromTemplate: (t) => ({ items: t, popup() {} }) },
  nativeTheme: Object.assign(new EventEmitter(), { shouldUseDarkColors: false, themeSource: 'system' }),
  net: { fetch: (...a) => fetch(...a) },
};
module.exports = new Proxy(api, {
  get(t, k) {
    if (k in t || typeof k === 'symbol' || k === 'default' || k === '__esModule' || k === 'then') return t[k];
    throw new Error(`electron.${k} is not in the stand-in yet: add it to ${__filename}`);
  },
});
Object.defineProperty(api, 'start_', { value: start });
