// Runs in every new document before the page's own scripts, in two worlds joined by DOM events (their only common ground).
// `main` is the page's world, `preload` an isolated one that alone can reach the host, as with Electron's contextIsolation.
// Functions cross as numbers; calls are answered at once, so synchronous results work.

function joinWorlds(side, channel) {
  const codec = makeCodec(),
    fns = [],
    other = side === 'main' ? 'preload' : 'main';
  const keep = (f) => {
    let i = fns.indexOf(f);
    return i < 0 ? fns.push(f) - 1 : i;
  };
  let reply;
  const say = (kind, text) =>
    dispatchEvent(new CustomEvent(channel + other, { detail: JSON.stringify([kind, text]) }));
  const out = (v) => codec.encode(v, keep),
    back = (text) => codec.decode(text, remote);
  const made = new Map();
  function remote(id) {
    if (!made.has(id))
      made.set(id, (...args) => {
        say('call', out([id, args]));
        const [ok, value, isPromise] = back(reply);
        if (isPromise) return new Promise((a, b) => value(a, b));
        if (!ok) throw value;
        return value;
      });
    return made.get(id);
  }
  const handlers = {
    call(text) {
      const [id, args] = back(text);
      let r;
      try {
        const v = fns[id](...args);
        r =
          typeof v?.then === 'function'
            ? [
                true,
                (a, b) => {
                  v.then(a, b);
                },
                true,
              ]
            : [true, v];
      } catch (e) {
        r = [false, e];
      }
      say('reply', out(r));
    },
    reply(text) {
      reply = text;
    },
    expose(text) {
      const [key, api] = back(text);
      Object.defineProperty(window, key, { value: deepFreeze(api), enumerable: true });
    },
  };
  const deepFreeze = (o) => {
    if (o && typeof o === 'object') {
      Object.values(o).forEach(deepFreeze);
      Object.freeze(o);
    }
    return o;
  };
  addEventListener(
    channel + side,
    (e) => {
      e.stopImmediatePropagation();
      const [kind, text] = JSON.parse(e.detail);
      handlers[kind](text);
    },
    true,
  );
  return { expose: (key, api) => say('expose', out([key, api])) };
}

function startPreload(channel, bindingName, options, preload) {
  const codec = makeCodec(),
    binding = globalThis[bindingName];
  delete globalThis[bindingName];
  const post = (type, ...data) => binding(codec.encode({ type, url: location.href, data }));
  const listeners = new Map(),
    pending = new Map();
  let next = 0;
  const of = (ch) => listeners.get(ch) ?? listeners.set(ch, []).get(ch);
  const ipcRenderer = {
    send: (ch, ...args) => post('send', ch, args),
    invoke: (ch, ...args) =>
      new Promise((resolve, reject) => {
        post('invoke', ++next, ch, args);
        pending.set(next, { resolve, reject });
      }),
    on(ch, f) {
      of(ch).push(f);
      return ipcRenderer;
    },
    once(ch, f) {
      const g = (...a) => {
        ipcRenderer.off(ch, g);
        f(...a);
      };
      return ipcRenderer.on(ch, g);
    },
    off(ch, f) {
      listeners.set(
        ch,
        of(ch).filter((x) => x !== f),
      );
      return ipcRenderer;
    },
    removeAllListeners(ch) {
      ch ? listeners.delete(ch) : listeners.clear();
      return ipcRenderer;
    },
  };
  ipcRenderer.removeListener = ipcRenderer.off;
  ipcRenderer.addListener = ipcRenderer.on;
  globalThis.__fromHost = (text) => {
    // called by the host in this world only
    const [type, a, b] = codec.decode(text);
    if (type === 'event') for (const f of [...of(a)]) f({ sender: ipcRenderer }, ...b);
    else {
      const p = pending.get(a);
      pending.delete(a);
      type === 'ok' ? p?.resolve(b) : p?.reject(new Error(b));
    }
  };
  const contextBridge = { exposeInMainWorld: joinWorlds('preload', channel).expose };

  // Window state that Chromium reports only to the page.
  for (const e of ['resize', 'focus', 'blur'])
    addEventListener(e, (ev) => ev.target === window && post('window', e), true);
  document.addEventListener('visibilitychange', () => post('window', 'visibility'));
  // Drag regions (app-region: drag): an app window of Chromium ignores them.
  const inDrag = (t) => {
    for (let el = t; el instanceof Element; el = el.parentElement) {
      const v =
        getComputedStyle(el).getPropertyValue('app-region') ||
        getComputedStyle(el).getPropertyValue('-webkit-app-region');
      if (v === 'drag' || v === 'no-drag') return v === 'drag';
    }
    return false;
  };
  if (!options.frame) {
    // As in Electron, a button in a drag region needs `no-drag` to be clickable.
    const swallow = (e) => inDrag(e.target) && (e.preventDefault(), e.stopImmediatePropagation());
    for (const type of ['mousedown', 'mouseup', 'click']) addEventListener(type, swallow, true);
    let dragging = false;
    addEventListener(
      'pointerdown',
      (e) => {
        if (e.button === 0 && inDrag(e.target)) {
          dragging = true;
          e.target.setPointerCapture(e.pointerId);
          post('drag', 'start', e.screenX, e.screenY);
        }
      },
      true,
    );
    addEventListener('pointermove', (e) => dragging && post('drag', 'move', e.screenX, e.screenY), true);
    addEventListener(
      'pointerup',
      () => {
        dragging = false;
      },
      true,
    );
    addEventListener('dblclick', (e) => inDrag(e.target) && post('drag', 'double'), true);
  }
  const electron = { ipcRenderer, contextBridge };
  const module = { exports: {} };
  preload(
    (name) => {
      if (name === 'electron') return electron;
      throw new Error(`module not found: ${name} (a sandboxed preload can only require 'electron')`);
    },
    module,
    module.exports,
    { argv: options.argv },
  );
}
