'use strict';
// Starts Debian's Chromium without a window, and a virtual display if there is none.
const { spawn } = require('node:child_process');
const { once } = require('node:events');
const fs = require('node:fs');
const net = require('node:net');
const path = require('node:path');
const { Cdp } = require('./cdp.cjs');
const { state, ignore } = require('./shared.cjs');

const CHROMIUM = process.env.STANDIN_CHROMIUM ?? '/usr/lib/chromium/chromium';

const profiles = () => path.join(require('./app.cjs').app.getPath('userData'), 'chromium');

const flags = () => [
  `--user-data-dir=${profiles()}`,
  `--user-agent=${require('./app.cjs').app.userAgentFallback}`,
  '--no-first-run',
  '--test-type',
  '--password-store=basic',
  '--disable-component-update',
  '--disable-background-networking',
  '--disable-sync',
  '--disable-gpu',
  // Like Electron, keeps running without a window until the host quits.
  '--keep-alive-for-test',
  ...(process.getuid() === 0 ? ['--no-sandbox'] : []),
];

/** Starts a program that is killed when this process ends. */
const runAlong = (command, args, stdio) =>
  spawn('setpriv', ['--pdeathsig', 'KILL', command, ...args], { stdio });

/** Starts a virtual display and a window manager that end with this process. */
async function openDisplay() {
  const screen = runAlong(
    'Xvfb',
    ['-displayfd', '1', '-screen', '0', '1600x1200x24', '-nolisten', 'tcp'],
    ['ignore', 'pipe', 'ignore'],
  );
  const number = await new Promise((resolve, reject) => {
    screen.stdout.once('data', resolve);
    screen.on('error', reject).on('exit', () => reject(new Error('Xvfb did not start')));
  });
  process.env.DISPLAY = `:${String(number).trim()}`;
  console.error(`stand-in: DISPLAY is not set; using the invisible display ${process.env.DISPLAY}`);
  const config = path.join(__dirname, 'openbox.xml');
  const manager = runAlong(
    'openbox',
    ['--config-file', config, '--startup', 'echo ready'],
    ['ignore', 'pipe', 'ignore'],
  );
  // Windows opened earlier would get a frame.
  await once(manager.stdout, 'data');
}

/** Called by the `electron` command once the host's main script has run. */
async function startChromium() {
  const { app, resolveReady, switches } = require('./app.cjs');
  const { attachTarget } = require('./web-contents.cjs');
  const { Session } = require('./session.cjs');
  const { onDownload, onDownloadProgress } = require('./downloads.cjs');
  if (state.quitting) return;
  if (!process.env.DISPLAY) await openDisplay();
  // With LANG=C, Chromium cannot write Chinese file names.
  process.env.LC_CTYPE = 'C.UTF-8';
  fs.mkdirSync(profiles(), { recursive: true });
  for (const name of fs.readdirSync(profiles()))
    if (name.startsWith('memory-')) fs.rmSync(path.join(profiles(), name), { recursive: true });
  Session.fromPartition(''); // creates its preferences before Chromium reads them
  const browser = new Cdp(CHROMIUM, [
    ...flags(),
    '--no-startup-window',
    ...Object.entries(switches).map(([name, value]) => (value ? `--${name}=${value}` : `--${name}`)),
  ]);
  browser.on('exit', () => {
    if (state.quitting) return;
    console.error(`stand-in: Chromium has ended. Check that display ${process.env.DISPLAY} exists.`);
    process.exit(1);
  });
  state.browser = browser;
  browser.on('Target.attachedToTarget', (target, parent) => ignore(attachTarget(target, parent)));
  browser.on('Browser.downloadWillBegin', onDownload);
  browser.on('Browser.downloadProgress', (progress) => ignore(onDownloadProgress(progress)));
  await browser.send('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
  });
  resolveReady();
  app.emit('ready', {}, {});
}

/** Opens a window with an address in the running browser, with the message that a second Chromium would send. */
const openWindow = (profile, address) => {
  const command = [CHROMIUM, ...flags(), `--profile-directory=${profile}`, `--app=${address}`];
  // The real path is short enough for a socket.
  const socket = net.connect(fs.realpathSync(path.join(profiles(), 'SingletonSocket')));
  socket.on('connect', () => socket.write(['START', '/', ...command].join('\0')));
  socket.on('error', (error) => {
    if (!state.quitting) console.error(`stand-in: no window could be opened: ${error.message}`);
  });
};

module.exports = { startChromium, openWindow, profiles };
