'use strict';
// What the parts of the stand-in share.

const state = {
  /** The DevTools connection to the running browser. */
  browser: undefined,
  quitting: false,
  /** Open windows, oldest first. */
  windows: new Set(),
  /** Sessions by partition name. */
  sessions: new Map(),
  /** The window that the user works in. */
  focused: null,
};

const createEvent = (details) => ({
  ...details,
  defaultPrevented: false,
  preventDefault() {
    this.defaultPrevented = true;
  },
});

/** Sends a command whose target may be gone by then. */
const tell = (...command) => state.browser.send(...command).catch(() => undefined);

/** For work that nobody waits for: it fails only when its window closes meanwhile. */
const ignore = (work) => {
  work.catch((error) => {
    if (process.env.STANDIN_DEBUG) console.error('stand-in:', error);
  });
};

// Pages of a scheme of the host's own are served under an https address that never reaches the network.
const toChromium = (url) =>
  url.replace(/^([a-z][\w+.-]*):\/\/([^/?#]+)/i, (all, scheme, host) =>
    [...state.sessions.values()].some((session) => session.handlers.has(scheme))
      ? `https://${host}.${scheme}.localhost`
      : all,
  );
const toHost = (url) => url.replace(/^https:\/\/([^/]+)\.([\w+-]+)\.localhost(?=\/|$)/, '$2://$1');

module.exports = { state, createEvent, tell, ignore, toChromium, toHost };
