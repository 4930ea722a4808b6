'use strict';
// Runs as source text in every new document before the page's own scripts, in two worlds that communicate by DOM events:
// `main` is the world of the page, `preload` an isolated one. Only `preload` can reach the host.
/* global encode, decode -- inserted into the page together with these functions */
const { codecSource } = require('./codec.cjs');

/** Connects the two worlds. Functions are passed as ids and called synchronously, so results need not be promises. */
function joinWorlds(side, channel) {
  const held = [];
  const made = new Map();
  const other = side === 'main' ? 'preload' : 'main';
  let reply;

  const hold = (run) => {
    const known = held.indexOf(run);
    return known < 0 ? held.push(run) - 1 : known;
  };
  const say = (kind, value) => {
    const detail = JSON.stringify([kind, encode(value, hold)]);
    dispatchEvent(new CustomEvent(channel + other, { detail }));
  };
  const callOther =
    (id) =>
    (...args) => {
      say('call', [id, args]);
      const { value, failure, settle } = reply;
      if (settle) return new Promise((resolve, reject) => void settle(resolve, reject));
      if (failure) throw failure;
      return value;
    };
  const remote = (id) => {
    if (!made.has(id)) made.set(id, callOther(id));
    return made.get(id);
  };
  const deepFreeze = (value) => {
    if (!value || typeof value !== 'object') return value;
    for (const part of Object.values(value)) deepFreeze(part);
    return Object.freeze(value);
  };

  const answers = {
    call([id, args]) {
      let answer;
      try {
        const value = held[id](...args);
        const settle = (resolve, reject) => void value.then(resolve, reject);
        answer = typeof value?.then === 'function' ? { settle } : { value };
      } catch (error) {
        answer = { failure: error };
      }
      say('reply', answer);
    },
    reply(answer) {
      reply = answer;
    },
    expose([name, api]) {
      Object.defineProperty(window, name, { value: deepFreeze(api), enumerable: true });
    },
  };
  const listen = (event) => {
    event.stopImmediatePropagation();
    const [kind, text] = JSON.parse(event.detail);
    answers[kind](decode(text, remote));
  };
  addEventListener(channel + side, listen, true);
  return (name, api) => say('expose', [name, api]);
}

/**
 * As in Electron, drag regions ignore stacking: elements above a drag region belong to it, unless they are `no-drag` and
 * come later in the document.
 */
function inDragRegion({ clientX, clientY }) {
  const regions = [];
  for (const element of document.elementsFromPoint(clientX, clientY)) {
    const style = getComputedStyle(element);
    const region = style.getPropertyValue('app-region') || style.getPropertyValue('-webkit-app-region');
    if (region === 'drag' || region === 'no-drag') regions.push({ element, region });
  }
  const inOrder = regions.toSorted((one, other) =>
    one.element.compareDocumentPosition(other.element) & Node.DOCUMENT_POSITION_PRECEDING ? 1 : -1,
  );
  return inOrder.at(-1)?.region === 'drag';
}

/** As in Electron, a button in a drag region needs `no-drag` to be clickable. */
function swallowInDragRegion(event) {
  // Clicks from the keyboard or a script have no click count.
  if (!event.detail || !inDragRegion(event)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Reports drags in drag regions, because Chromium's app windows do not support them; the host then moves the window. */
function watchDragRegions(post) {
  for (const type of ['mousedown', 'mouseup', 'click']) addEventListener(type, swallowInDragRegion, true);
  let dragging = false;
  const start = (event) => {
    if (event.button !== 0 || !inDragRegion(event)) return;
    dragging = true;
    event.target.setPointerCapture(event.pointerId);
    post('drag', 'start', event.screenX, event.screenY);
  };
  const move = (event) => {
    if (dragging) post('drag', 'move', event.screenX, event.screenY);
  };
  const end = () => {
    dragging = false;
  };
  const maximize = (event) => {
    if (inDragRegion(event)) post('drag', 'double');
  };
  const reactions = { pointerdown: start, pointermove: move, pointerup: end, dblclick: maximize };
  for (const [type, react] of Object.entries(reactions)) addEventListener(type, react, true);
}

/** Runs a preload script with the part of `electron` that it may use. */
function startPreload(exposeInMainWorld, bindingName, options, preload) {
  const binding = globalThis[bindingName];
  delete globalThis[bindingName];
  const post = (type, ...data) => binding(encode({ type, url: location.href, data }));
  const listeners = new Map();
  const pending = new Map();
  let lastId = 0;

  const ipcRenderer = {
    send: (channel, ...args) => post('send', channel, args),
    invoke: (channel, ...args) =>
      new Promise((resolve, reject) => {
        lastId += 1;
        post('invoke', lastId, channel, args);
        pending.set(lastId, { resolve, reject });
      }),
    on(channel, listener) {
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener]);
      return ipcRenderer;
    },
  };
  // Called by the host, in this world only.
  globalThis.__fromHost = (text) => {
    const [type, target, value] = decode(text);
    if (type === 'event') {
      for (const listener of listeners.get(target) ?? []) listener({ sender: ipcRenderer }, ...value);
      return;
    }
    const { resolve, reject } = pending.get(target);
    pending.delete(target);
    if (type === 'ok') resolve(value);
    else reject(new Error(value));
  };

  // Events that Chromium only sends to the page.
  const tellWindow = (event) => {
    if (event.target === window) post('window', event.type);
  };
  for (const type of ['resize', 'focus', 'blur']) addEventListener(type, tellWindow, true);
  const tellInput = (event) => {
    if (event.isTrusted) post('input', event.type === 'mousedown' ? 'mouseDown' : 'rawKeyDown');
  };
  for (const type of ['mousedown', 'keydown']) addEventListener(type, tellInput, true);
  document.addEventListener('visibilitychange', () => post('window', 'visibility'));
  if (!options.frame) watchDragRegions(post);

  const electron = { ipcRenderer, contextBridge: { exposeInMainWorld } };
  const require = (name) => {
    if (name === 'electron') return electron;
    throw new Error(`module not found: ${name} (a sandboxed preload can only require 'electron')`);
  };
  const module = { exports: {} };
  preload(require, module, module.exports, { argv: options.argv });
}

const pageSource = [
  codecSource,
  joinWorlds,
  inDragRegion,
  swallowInDragRegion,
  watchDragRegions,
  startPreload,
].join('\n');

module.exports = { pageSource };
