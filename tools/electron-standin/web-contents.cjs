'use strict';
// The page of a window: its bridge, its navigation and the events for the host.
const { EventEmitter } = require('node:events');
const fs = require('node:fs');
const { app } = require('./app.cjs');
const { openWindow } = require('./chromium.cjs');
const codec = require('./codec.cjs');
const { ipcMain } = require('./desktop.cjs');
const { pageSource } = require('./page.cjs');
const { answerRequest } = require('./requests.cjs');
const { Session } = require('./session.cjs');
const { state, createEvent, tell, ignore, toChromium, toHost } = require('./shared.cjs');

const PRELOAD_WORLD = 'preload';
const BINDING = '__toHost';
const BRIDGE = `__bridge${Math.random().toString(36).slice(2)}`;
/** First address of every window; its text also contains the window's options for the window manager. */
const BLANK = 'data:text/html,<!--';

let lastId = 0;
const opening = new Map();
/** Pages by the DevTools session of the page or of one of its frames. */
const owners = new Map();

async function attachTarget({ sessionId, targetInfo, waitingForDebugger }, parentSession) {
  const name = /(w\d+)$/.exec(decodeURIComponent(targetInfo.url))?.[1];
  const opened = targetInfo.type === 'page' ? opening.get(name) : undefined;
  opening.delete(name);
  if (opened) await opened.attached(sessionId, targetInfo);
  const owner = opened ?? owners.get(parentSession);
  if (owner) {
    // A cross-origin frame has its own process and session, whose requests for new windows must be handled too.
    owners.set(sessionId, owner);
    void tell('Page.enable', {}, sessionId);
    const attach = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true };
    void tell('Target.setAutoAttach', attach, sessionId);
    state.browser.on('Page.windowOpen', (request, session) => {
      if (session === sessionId) owner.refuseWindow(request);
    });
  }
  if (waitingForDebugger) void tell('Runtime.runIfWaitingForDebugger', {}, sessionId);
}

/** Wraps code that runs before the scripts of every top-level document, except for the initial blank ones. */
const inPage = (code) =>
  `if (window === top && !['about:', 'data:'].includes(location.protocol)) { ${pageSource}\n${code} }`;

class WebContents extends EventEmitter {
  constructor(window, preferences) {
    super();
    this.window = window;
    this.id = lastId += 1;
    this.preferences = preferences;
    this.url = '';
    this.session = Session.fromPartition(preferences.partition ?? '');
    const name = `w${this.id}`;
    this.opened = new Promise((resolve) => {
      this.markOpened = resolve;
    });
    opening.set(name, this);
    const { frame, modal } = window.options;
    openWindow(this.session.profile, `${BLANK}${frame ? '' : 'frameless'}${modal ? 'modal' : ''}-->#${name}`);
    app.emit('web-contents-created', createEvent(), this);
  }
  static getAllWebContents() {
    return [...state.windows].map((window) => window.webContents);
  }
  static fromId(id) {
    return WebContents.getAllWebContents().find((contents) => contents.id === id);
  }

  static fromDevToolsTargetId(targetId) {
    return WebContents.getAllWebContents().find((contents) => contents.targetId === targetId);
  }

  /** Sends a DevTools command to this page. */
  send_(method, params) {
    return state.browser.send(method, params, this.sessionId);
  }

  async attached(sessionId, { targetId, browserContextId }) {
    Object.assign(this, { sessionId, targetId, browserContextId });
    this.listen();
    const { preload, additionalArguments = [] } = this.preferences;
    const script = preload && fs.existsSync(preload) ? fs.readFileSync(preload, 'utf8') : '';
    const options = JSON.stringify({ frame: this.window.options.frame, argv: additionalArguments });
    await Promise.all([
      this.send_('Runtime.addBinding', { name: BINDING, executionContextName: PRELOAD_WORLD }),
      this.send_('Page.addScriptToEvaluateOnNewDocument', {
        source: inPage(`joinWorlds('main', '${BRIDGE}');`),
      }),
      this.send_('Page.addScriptToEvaluateOnNewDocument', {
        worldName: PRELOAD_WORLD,
        source: inPage(
          `startPreload(joinWorlds('preload', '${BRIDGE}'), '${BINDING}', ${options}, (require, module, exports, process) => {${script}\n});`,
        ),
      }),
      this.send_('Page.enable'),
      this.send_('Runtime.enable'),
      this.send_('Fetch.enable', {
        patterns: [
          { urlPattern: 'https://*.localhost/*' },
          { resourceType: 'Document' },
          { resourceType: 'Document', requestStage: 'Response' },
        ],
      }),
    ]);
    await this.window.attached();
    this.markOpened();
    ignore(this.session.watchDownloads(browserContextId));
  }

  listen() {
    const on = (method, react) =>
      state.browser.on(method, (params, session) => {
        if (session === this.sessionId) react(params);
      });
    on('Runtime.bindingCalled', ({ payload }) => ignore(this.fromPage(codec.decode(payload))));
    on('Runtime.executionContextCreated', ({ context }) => {
      if (context.name === PRELOAD_WORLD && context.auxData.frameId === this.targetId)
        this.world = context.uniqueId;
    });
    on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId || frame.url.startsWith(BLANK)) return;
      this.arrived = true;
      this.url = toHost(frame.url) + (frame.urlFragment ?? '');
      ignore(this.session.decidePermissions(this, frame.securityOrigin));
      this.emit('did-navigate', createEvent(), this.url, 200, '');
    });
    on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId !== this.targetId) return;
      this.url = toHost(url);
      this.emit('did-navigate-in-page', createEvent(), this.url, true);
    });
    on('Page.domContentEventFired', () => this.emit('dom-ready', createEvent()));
    on('Page.loadEventFired', () => {
      if (!this.arrived) return;
      this.emit('did-finish-load', createEvent());
      if (!this.painted) this.window.emit('ready-to-show', createEvent());
      this.painted = true;
    });
    on('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload') this.leave();
    });
    on('Fetch.requestPaused', (request) => ignore(answerRequest(this, request)));
    on('Inspector.targetCrashed', () => {
      this.crashed = true;
      this.emit('render-process-gone', createEvent(), { reason: 'crashed', exitCode: 1 });
    });
    state.browser.on('Target.detachedFromTarget', ({ sessionId }) => {
      if (sessionId === this.sessionId) this.window.closedByUser();
    });
  }

  /** Handles a page that prevents unloading; the host decides. */
  leave() {
    const event = createEvent();
    this.emit('will-prevent-unload', event);
    const accept = event.defaultPrevented;
    if (!accept) this.window.stays();
    this.answered = tell('Page.handleJavaScriptDialog', { accept }, this.sessionId).then(
      // The browser ignores further requests to close the page until the page has processed this answer.
      () => accept || tell('Runtime.evaluate', { expression: '0' }, this.sessionId),
    );
  }
  async fromPage({ type, url, data }) {
    if (type === 'drag') this.window.drag(...data);
    if (type === 'window') await this.window.refresh(data[0]);
    if (type === 'input') this.emit('input-event', createEvent(), { type: data[0] });
    if (type !== 'send' && type !== 'invoke') return;
    const senderFrame = { url: toHost(url), parent: null };
    const event = Object.assign(createEvent(), { sender: this, senderFrame });
    if (type === 'send') {
      const [channel, args] = data;
      ipcMain.emit(channel, event, ...args);
      return;
    }
    const [id, channel, args] = data;
    try {
      const handler = ipcMain.handlers.get(channel);
      if (!handler) throw new Error(`No handler registered for '${channel}'`);
      this.post('ok', id, await handler(event, ...args));
    } catch (error) {
      this.post('failed', id, `Error invoking remote method '${channel}': ${String(error)}`);
    }
  }
  post(...message) {
    const expression = `__fromHost(${JSON.stringify(codec.encode(message))})`;
    ignore(this.send_('Runtime.evaluate', { expression, uniqueContextId: this.world }));
  }
  send(channel, ...args) {
    if (this.world) this.post('event', channel, args);
  }

  setWindowOpenHandler(handler) {
    this.openHandler = handler;
  }
  refuseWindow({ url }) {
    const answer = this.openHandler?.({ url: toHost(url) });
    if (answer?.action !== 'deny') console.error(`stand-in: windows of pages are always refused: ${url}`);
  }

  getType() {
    return 'window';
  }
  getURL() {
    return this.url;
  }
  get mainFrame() {
    return { url: this.url, parent: null };
  }
  isDestroyed() {
    return this.window.isDestroyed();
  }
  async executeJavaScript(expression, userGesture) {
    await this.opened;
    const options = { expression, awaitPromise: true, returnByValue: true, userGesture };
    const { result, exceptionDetails } = await this.send_('Runtime.evaluate', options);
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description);
    return result.value;
  }
  loadURL(url) {
    return this.window.loadURL(url);
  }
  reload() {
    this.crashed = false;
    this.expected = toChromium(this.url).split('#')[0];
    ignore(this.send_('Page.reload'));
  }
  forcefullyCrashRenderer() {
    ignore(this.send_('Page.crash'));
  }
  openDevTools() {}
  stop() {
    ignore(this.send_('Page.stopLoading'));
  }
  close() {
    this.window.close();
  }
}

module.exports = { WebContents, attachTarget };
