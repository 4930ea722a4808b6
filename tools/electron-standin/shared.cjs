'use strict';
// State and helpers shared by the modules of the stand-in.

const state = {
  /** The DevTools connection to the running browser. */
  browser: undefined,
  quitting: false,
  /** Open windows, oldest first. */
  windows: new Set(),
  /** Sessions by partition name. */
  sessions: new Map(),
  /** The focused window. */
  focused: null,
};

const createEvent = (details) => ({
  ...details,
  defaultPrevented: false,
  preventDefault() {
    this.defaultPrevented = true;
  },
});

/** Sends a command and ignores errors, because its target may have closed. */
const tell = (...command) => state.browser.send(...command).catch(() => undefined);

/** Ignores errors of background work, which only fails when its window closes. */
const ignore = (work) => {
  work.catch((error) => {
    if (process.env.STANDIN_DEBUG) console.error('stand-in:', error);
  });
};

// Pages with a scheme of the host are served under an https address that never reaches the network.
const toChromium = (url) =>
  url.replace(/^([a-z][\w+.-]*):\/\/([^/?#]+)/i, (all, scheme, host) =>
    [...state.sessions.values()].some((session) => session.handlers.has(scheme))
      ? `https://${host}.${scheme}.localhost`
      : all,
  );
const toHost = (url) => url.replace(/^https:\/\/([^/]+)\.([\w+-]+)\.localhost(?=\/|$)/, '$2://$1');

module.exports = { state, createEvent, tell, ignore, toChromium, toHost };
