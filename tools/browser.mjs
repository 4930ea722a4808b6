// @ts-check
/** The browser of tests, benchmarks and screenshots. */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './setup.mjs';

/** @param {string} program @param {string[]} [flags] */
const launchOptionsOf = (program, flags = []) => {
  const executable = process.env['CHROMIUM'] ?? (existsSync(program) ? program : undefined);
  return {
    ...(executable ? { executablePath: executable } : {}),
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-quic',
      '--disable-sync',
      ...flags,
    ],
  };
};

export const launchOptions = launchOptionsOf('/usr/bin/chromium');
/** A build without a window system; it needs about half the processor time of the full browser. */
export const headlessLaunchOptions = launchOptionsOf('/usr/bin/chromium-headless-shell', [
  // Both save frames and copies of them, which no test looks at.
  '--disable-threaded-animation',
  '--in-process-gpu',
  // Pages are closed before optimised code would pay off.
  '--js-flags=--no-opt --no-maglev',
]);

export const userAgent =
  'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/150.0.0.0 Electron/45.8.2 Safari/537.36';

/** Simulates the desktop host in a normal browser: every request succeeds, and tests can send pushes. */
export function simulateHost() {
  // Embedded pages have no host.
  if (window !== window.top) return;
  /** @type {Map<string, ((event: unknown, payload: unknown) => void)[]>} */
  const listeners = new Map();
  const calls = /** @type {unknown[][]} */ ([]);
  /** @param {string} address @param {string} callback */
  // oxlint-disable-next-line unicorn/consistent-function-scoping -- only the source of this function is sent to the page
  const signInWindow = (address, callback) =>
    new Promise((resolve) => {
      const popup = window.open(address, '_blank', 'width=500,height=700');
      const timer = setInterval(() => {
        if (popup && !popup.closed && !popup.location.href.startsWith(`${callback}?`)) return;
        clearInterval(timer);
        if (!popup || popup.closed) return resolve({ success: false, error: 'user_cancelled' });
        const query = new URLSearchParams(popup.location.search);
        popup.close();
        const [code, state, error, errorDescription] = ['code', 'state', 'error', 'error_description'].map(
          (name) => query.get(name),
        );
        resolve({ success: true, data: { code, state, error, errorDescription } });
      }, 50);
    });
  const pushFromHost = (/** @type {string} */ channel, /** @type {unknown} */ payload) => {
    for (const listener of listeners.get(channel) ?? []) listener({}, payload);
  };
  // Reports every download as saved.
  window.addEventListener('click', ({ target }) => {
    if (!(target instanceof HTMLAnchorElement) || !target.download) return;
    const ended = { address: target.href, isSaved: true };
    setTimeout(() => pushFromHost('app-download-ended', ended));
  });
  Object.assign(window, {
    hostCalls: calls,
    pushFromHost,
    hostBridge: {
      isDevelopment: false,
      invoke: async (/** @type {unknown[]} */ ...call) => {
        calls.push(call);
        if (call[0] === 'create-oauth-window') return signInWindow(String(call[1]), String(call[2]));
        return { ok: true, success: true };
      },
      send() {},
      on: (/** @type {string} */ channel, /** @type {() => void} */ listener) =>
        listeners.set(channel, [...(listeners.get(channel) ?? []), listener]),
      removeAllListeners: (/** @type {string} */ channel) => listeners.delete(channel),
    },
  });
}

/**
 * Signs in as a seed account before the page's first script runs.
 * @param {import('playwright-core').BrowserContext} context @param {string} world address of the world, "…/w/name"
 * @param {string} account phone number or e-mail address
 */
export async function signIn(context, world, account) {
  const address = account.includes('@')
    ? { type: 'email', email: account }
    : { type: 'phone', phone: `+86${account.replace(/^\+86/, '')}` };
  const response = await fetch(`${world}/web/auth/login-otp`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ ...address, token: '123456' }),
  });
  if (!response.ok)
    throw new Error(`sign-in as ${account} failed: ${response.status} ${await response.text()}`);
  const session = /** @type {Record<string, unknown>} */ (await response.json());
  session['expires_at'] = new Date(Number(session['expires_at']) * 1000).toISOString();
  await context.addInitScript((values) => {
    if (sessionStorage.getItem('signed-in-by-tool')) return;
    sessionStorage.setItem('signed-in-by-tool', '1');
    for (const name of ['access_token', 'refresh_token', 'user_id', 'expires_at']) {
      localStorage.setItem(`sw.auth.${name}`, String(values[name]));
    }
    // Marks an announcement as seen, because its dialog would cover what tests click.
    localStorage.setItem(
      `sw.chat.chat_promo_large_card_preview_knowledge_base_${String(values['user_id'])}`,
      JSON.stringify({ value: true, createdAt: 0, updatedAt: 0, type: 'local', version: '1.0.0' }),
    );
  }, session);
}

/** Sign-in addresses of the seed accounts, by account name. */
export const ACCOUNTS = /** @type {Record<string, string>} */ ({
  complete: '13800000001',
  newcomer: '13800000002',
  quota: '13800000003',
  nopoints: '13800000004',
  expired: '13800000005',
  admin: '13800000006',
  invited: '13800000007',
  nophone: 'nophone@lance.example',
  password: 'password@lance.example',
  many: '13800000008',
  unlimited: '13800000009',
});

export const rootFolder = root;
export const devServerFile = join(root, '.local/dev.json');
