'use strict';
// Windows: Chromium's app windows, moved and resized through the DevTools protocol.
const { EventEmitter } = require('node:events');
const { app } = require('./app.cjs');
const { state, createEvent, tell, ignore, toChromium } = require('./shared.cjs');
const { WebContents } = require('./web-contents.cjs');

const LEFT = { minimized: 'restore', maximized: 'unmaximize' };
const ENTERED = { minimized: 'minimize', maximized: 'maximize' };

class BrowserWindow extends EventEmitter {
  constructor(options = {}) {
    super();
    if (!state.browser) throw new Error('Cannot create BrowserWindow before app is ready');
    this.options = { width: 800, height: 600, minWidth: 0, minHeight: 0, frame: true, ...options };
    const { width, height, show } = this.options;
    this.bounds = { width, height, windowState: 'normal' };
    this.visible = show !== false;
    state.windows.add(this);
    this.webContents = new WebContents(this, options.webPreferences ?? {});
    this.id = this.webContents.id;
    app.emit('browser-window-created', createEvent(), this);
  }
  static getAllWindows() {
    return [...state.windows];
  }
  static getFocusedWindow() {
    return state.focused;
  }
  static fromWebContents(contents) {
    return contents?.window ?? null;
  }
  static fromId(id) {
    return BrowserWindow.getAllWindows().find((window) => window.id === id) ?? null;
  }

  async attached() {
    this.windowId = (await this.webContents.send_('Browser.getWindowForTarget')).windowId;
    const { width, height } = this.bounds;
    const { parent, modal } = this.options;
    const over = parent?.getBounds() ?? { x: 100, y: 60, width, height };
    await this.apply({
      left: Math.round(over.x + (over.width - width) / 2),
      top: Math.round(over.y + (over.height - height) / 2),
      width,
      height,
    });
    if (!this.visible) await this.apply({ windowState: 'minimized' });
    if (modal && parent) parent.block(this);
  }
  async apply(bounds) {
    Object.assign(this.bounds, bounds);
    await tell('Browser.setWindowBounds', { windowId: this.windowId, bounds });
    for (let tries = 0; bounds.windowState && tries < 20 && !this.isDestroyed(); tries += 1) {
      // The window manager may change the requested bounds.
      const response = await tell('Browser.getWindowBounds', { windowId: this.windowId });
      this.bounds = response?.bounds ?? this.bounds;
      if (this.bounds.windowState === bounds.windowState) break;
      await new Promise((resolve) => setTimeout(resolve, 25));
    }
    this.changed();
  }
  set(bounds) {
    Object.assign(this.bounds, bounds);
    ignore(this.webContents.opened.then(() => this.apply(bounds)));
  }
  /** Updates the window's state after an event of the page; the window manager does not report changes. */
  async refresh(why) {
    if (why === 'focus') this.reportFocus();
    if (why === 'blur' && state.focused === this) state.focused = null;
    if (why === 'focus' || why === 'blur') return;
    const response = await tell('Browser.getWindowBounds', { windowId: this.windowId });
    if (!response) return;
    this.bounds = response.bounds;
    const { minWidth, minHeight } = this.options;
    const { width, height, windowState } = this.bounds;
    if (windowState === 'normal' && (width < minWidth || height < minHeight))
      await this.apply({ width: Math.max(width, minWidth), height: Math.max(height, minHeight) });
    else this.changed();
  }
  changed() {
    const before = this.reportedState ?? 'normal';
    const now = this.bounds.windowState;
    this.reportedState = now;
    if (before !== now) this.emit(now === 'normal' ? LEFT[before] : ENTERED[now], createEvent());
  }

  async loadURL(url) {
    const contents = this.webContents;
    await contents.opened;
    contents.url = url;
    contents.expected = toChromium(url).split('#')[0];
    const done = new Promise((resolve) => contents.once('did-finish-load', resolve));
    const { errorText } = await contents.send_('Page.navigate', { url: toChromium(url) });
    if (errorText) throw new Error(`${errorText.replace('net::', '')} loading '${url}'`);
    await done;
    contents.expected = undefined;
    void tell('Page.resetNavigationHistory', {}, contents.sessionId);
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
  isMinimized() {
    return this.visible && this.bounds.windowState === 'minimized';
  }
  isMaximized() {
    return this.bounds.windowState === 'maximized';
  }
  isVisible() {
    return this.visible && !this.isMinimized();
  }
  isDestroyed() {
    return !state.windows.has(this);
  }
  show() {
    this.visible = true;
    this.focus();
    this.emit('show', createEvent());
  }
  focus() {
    this.reportFocus();
    const bring = async () => {
      await this.webContents.opened;
      if (this.bounds.windowState === 'minimized') await this.apply({ windowState: 'normal' });
      await this.webContents.send_('Page.bringToFront');
    };
    ignore(bring());
  }
  reportFocus() {
    state.focused = this;
    this.emit('focus', createEvent());
  }
  getBounds() {
    const { left: x, top: y, width, height } = this.bounds;
    return { x, y, width, height };
  }
  getSize() {
    return [this.bounds.width, this.bounds.height];
  }
  setSize(width, height) {
    const { minWidth, minHeight } = this.options;
    this.set({ width: Math.max(width, minWidth), height: Math.max(height, minHeight) });
  }
  setMinimumSize(minWidth, minHeight) {
    Object.assign(this.options, { minWidth, minHeight });
  }
  getParentWindow() {
    return this.options.parent ?? null;
  }

  /** Moves the window when the page reports a drag region, which Chromium's app windows do not support. */
  drag(what, x, y) {
    const { left, top, windowState } = this.bounds;
    if (what === 'double' && this.isMaximized()) this.unmaximize();
    else if (what === 'double') this.maximize();
    else if (what === 'start') this.dragFrom = { x: x - left, y: y - top };
    else if (windowState === 'normal')
      ignore(this.apply({ left: Math.round(x - this.dragFrom.x), top: Math.round(y - this.dragFrom.y) }));
  }
  /** Blocks the input of this window while a modal child is open. */
  block(child) {
    const ignoreInput = (on) =>
      tell('Input.setIgnoreInputEvents', { ignore: on }, this.webContents.sessionId);
    void ignoreInput(true);
    child.once('closed', () => {
      if (this.isDestroyed()) return;
      void ignoreInput(false);
      this.focus();
    });
  }

  /** Closes the window. The page may prevent it, unless it has crashed. */
  close() {
    const event = createEvent();
    this.emit('close', event);
    if (event.defaultPrevented) {
      this.stays();
      return;
    }
    if (this.webContents.crashed || !this.webContents.arrived) {
      this.destroy();
      return;
    }
    this.closing = true;
    const { answered, sessionId } = this.webContents;
    void Promise.resolve(answered).then(() => tell('Page.close', {}, sessionId));
  }
  stays() {
    this.closing = false;
    state.quitting = false;
  }
  destroy() {
    const close = () => tell('Target.closeTarget', { targetId: this.webContents.targetId });
    ignore(this.webContents.opened.then(close));
    this.gone();
  }
  /** Called after the user has closed the window; preventing it is no longer possible. */
  closedByUser() {
    if (this.isDestroyed()) return;
    if (!this.closing) this.emit('close', createEvent());
    this.gone();
  }
  gone() {
    if (!state.windows.delete(this)) return;
    if (state.focused === this) state.focused = null;
    for (const window of state.windows) if (window.options.parent === this) window.destroy();
    this.webContents.emit('destroyed');
    this.emit('closed', createEvent());
    if (state.windows.size) return;
    if (state.quitting) app.ended();
    else app.emit('window-all-closed');
  }
}

module.exports = { BrowserWindow };
