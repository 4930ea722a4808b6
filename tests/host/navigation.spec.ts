import { rmSync, writeFileSync } from 'node:fs';
import { basename } from 'node:path';
import type { ElectronApplication, Page } from '@playwright/test';
import { expect, nextPage, test } from './host';

/** Opens the sign-in window without waiting for its result. */
function openSignIn(app: ElectronApplication, page: Page, address: string): Promise<Page> {
  const opened = nextPage(app);
  page
    .evaluate((url) => window.hostBridge?.invoke('create-oauth-window', url, `${url}back`), address)
    .catch(() => {});
  return opened;
}

/** Records the addresses that would be opened in the system's browser or mail program. */
async function recordExternalOpens(app: ElectronApplication): Promise<() => Promise<string[]>> {
  await app.evaluate(({ shell }) => {
    const opened: string[] = [];
    Object.assign(globalThis, { opened });
    Object.assign(shell, { openExternal: async (url: string) => void opened.push(url) });
  });
  return () => app.evaluate(() => (globalThis as unknown as { opened: string[] }).opened);
}

test('links never replace the client page: web and mail addresses open in the system, all others are blocked', async ({
  host: { app, page, site },
}) => {
  const opened = await recordExternalOpens(app);
  const refused = await page.evaluate(async (away) => {
    const addresses = [
      away,
      'MAILTO:a@b.example',
      'ftp://files.example/',
      'file:///etc/passwd',
      'about:blank',
      '',
    ];
    const windows = addresses.map((url) => window.open(url));
    for (const url of [`${away}left`, 'file:///etc/passwd', 'other.html']) {
      location.assign(url);
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    return windows;
  }, site.address);
  expect(refused).toEqual(Array(6).fill(null));
  await expect
    .poll(async () => (await opened()).toSorted())
    .toEqual([site.address, `${site.address}left`, 'mailto:a@b.example']);
  await expect(page).toHaveTitle('client');
  expect(app.windows()).toHaveLength(1);
  await page.evaluate(() => location.assign('#/chat?id=1'));
  await page.reload();
  expect(await page.evaluate(() => typeof window.hostBridge)).toBe('object');
});

test('an error is shown if the system has no program for an address', async ({ host: { app, page } }) => {
  await app.evaluate(({ dialog, shell }) => {
    const told: string[] = [];
    Object.assign(globalThis, { told });
    Object.assign(shell, { openExternal: () => Promise.reject(new Error('no program')) });
    const showMessageBox = async ({ message }: { message: string }) => void told.push(message);
    Object.assign(dialog, { showMessageBox });
  });
  await page.evaluate(() => window.open('mailto:a@b.example'));
  await expect
    .poll(() => app.evaluate(() => (globalThis as unknown as { told: string[] }).told))
    .toEqual(['无法打开邮件程序']);
});

test('the page runs only its own scripts and calls only the configured addresses', async ({
  host: { page, site },
}) => {
  const calls = await page.evaluate(
    async (other) => {
      const script = document.createElement('script');
      script.textContent = 'document.title = "foreign"';
      document.body.append(script);
      const settings = JSON.parse(document.getElementById('deployment')?.textContent ?? '{}') as {
        SSE_BASE_URL: string;
      };
      return Promise.all(
        [settings.SSE_BASE_URL, other].map((url) =>
          fetch(url).then(
            (answer) => answer.ok,
            () => 'refused',
          ),
        ),
      );
    },
    site.address.replace('127.0.0.1', 'localhost'),
  );
  expect(calls).toEqual([true, 'refused']);
  expect(await page.title()).toBe('client');
});

test('the app:// protocol serves no files outside the client folder', async ({ host: { page, folder } }) => {
  const beside = `${folder}.txt`;
  writeFileSync(beside, 'secret');
  const ask = (path: string) => page.evaluate(async (url) => (await fetch(url)).status, path);
  expect(await ask('/index.html')).toBe(200);
  expect(await ask(`/..%2f${basename(beside)}`)).toBe(404);
  rmSync(beside);
});

test('embedded pages must be web pages, run isolated and can only use the guest preload', async ({
  host: { app, page, site },
}) => {
  const window = await app.browserWindow(page);
  const attach = (asked: { preload?: string; partition?: string; src?: string }) =>
    window.evaluate(
      (own, { preload, partition, src }) => {
        let isRefused = false;
        const preferences = {
          ...(preload ? { preload } : {}),
          nodeIntegration: true,
          contextIsolation: false,
        };
        const event = { preventDefault: () => (isRefused = true) };
        own.webContents.emit('will-attach-webview', event, preferences, { src, partition });
        return isRefused ? 'refused' : preferences;
      },
      { src: site.address, ...asked },
    );
  const bridge = await app.evaluate(({ app: host }) => `${host.getAppPath()}/dist/host/guest-preload.cjs`);
  expect(await attach({ preload: '/tmp/evil.js' })).not.toHaveProperty('preload');
  expect(await attach({ preload: bridge, partition: 'persist:url-preview' })).toMatchObject({
    preload: bridge,
    nodeIntegration: false,
    contextIsolation: true,
  });
  expect(await attach({ partition: 'persist:main-window' })).toBe('refused');
  expect(await attach({ src: 'file:///etc/passwd' })).toBe('refused');
  expect(await attach({ src: 'app://client/index.html' })).toBe('refused');
});

/** The page's state for several browser permissions. */
const permissionStates = (target: Page) =>
  target.evaluate(async () => {
    const names = ['clipboard-write', 'clipboard-read', 'camera', 'microphone', 'geolocation'];
    const found = names.map((name) => navigator.permissions.query({ name: name as PermissionName }));
    return (await Promise.all(found)).map(({ state }) => state).join();
  });

test('the client may write to the clipboard; all other permissions are denied', async ({
  host: { app, page, site },
}) => {
  await expect.poll(() => permissionStates(page)).toBe('granted,denied,denied,denied,denied');
  const popup = await openSignIn(app, page, site.address);
  await expect.poll(() => permissionStates(popup)).toBe('denied,denied,denied,denied,denied');
});

test('no client certificate is sent to servers', async ({ host: { app } }) => {
  const answer = await app.evaluate(({ app: host }) => {
    const told: unknown[] = [];
    const event = { preventDefault: () => told.push('held') };
    const choose = (certificate?: unknown) => told.push(certificate ?? 'none');
    host.emit(
      'select-client-certificate',
      event,
      null,
      'https://pictures.example/',
      [{ subjectName: 'Li' }],
      choose,
    );
    return told;
  });
  expect(answer).toEqual(['held', 'none']);
});

test('other pages can open the browser only once after a user click', async ({
  host: { app, page, site },
}) => {
  const outside = await recordExternalOpens(app);
  const popup = await openSignIn(app, page, site.address);
  const open = (url: string) => popup.evaluate((address) => void window.open(address), url);
  await open('https://unasked.example/');
  const frame = { url: 'https://frame.example/', isMainFrame: true, initiator: { parent: {} } };
  const own = await app.browserWindow(page);
  await own.evaluate(
    (it, event) => void it.webContents.emit('will-navigate', { ...event, preventDefault() {} }),
    frame,
  );
  await popup.locator('html').click();
  await open('https://asked.example/');
  await open('https://second.example/');
  await expect.poll(outside).toEqual(['https://asked.example/']);
});

test('mail links in other pages open the mail program; links for other programs are blocked', async ({
  host: { app, page, site },
}) => {
  const outside = await recordExternalOpens(app);
  const popup = await openSignIn(app, page, site.address);
  for (const address of ['call:123', 'mailto:a@b.example']) {
    await popup.locator('html').click();
    const isLeftToElectron = await app.evaluate(
      ({ app: host, webContents }, [from = '', externalURL]) => {
        const contents = webContents.getAllWebContents().find((each) => each.getURL().startsWith(from));
        let answer: unknown;
        host.emit('session-created', {
          on() {},
          setPermissionCheckHandler() {},
          setPermissionRequestHandler: (ask: (...request: unknown[]) => void) =>
            ask(contents, 'openExternal', (given: boolean) => (answer = given), { externalURL }),
        });
        return answer;
      },
      [site.address, address],
    );
    expect(isLeftToElectron).toBe(false);
  }
  await expect.poll(outside).toEqual(['mailto:a@b.example']);
});

test('a sign-in page must be a web address', async ({ host: { app, page, site } }) => {
  const answer = await page.evaluate(
    (callback) => window.hostBridge?.invoke('create-oauth-window', 'file:///etc/passwd', callback),
    site.callback,
  );
  expect(answer).toMatchObject({ success: false });
  expect(app.windows()).toHaveLength(1);
});

for (const [way, path, data] of [
  ['a link', '/signed-in?code=c1&state=s1', { code: 'c1', state: 's1', error: null, errorDescription: null }],
  ['a redirect', '/go', { code: 'c7', state: null, error: null, errorDescription: null }],
] as const) {
  test(`sign-in window, callback by ${way}`, async ({ host: { app, page, site } }) => {
    const opened = nextPage(app);
    const answer = page.evaluate(
      ([address, callback]) => window.hostBridge?.invoke('create-oauth-window', address, callback),
      [site.address, `${site.callback}/signed-in`] as const,
    );
    const popup = await opened;
    expect(await popup.evaluate(() => typeof window.hostBridge)).toBe('undefined');
    await popup.evaluate((url) => location.assign(url), `${path === '/go' ? '' : site.callback}${path}`);
    expect(await answer).toEqual({ success: true, data });
    await expect.poll(() => app.windows().length).toBe(1);
  });
}

test('closing the sign-in window cancels the sign-in', async ({ host: { app, page, site } }) => {
  const opened = nextPage(app);
  const answer = page.evaluate(
    (address) => window.hostBridge?.invoke('create-oauth-window', address, `${address}signed-in`),
    site.address,
  );
  const popup = await opened;
  await popup.evaluate((url) => location.assign(url), `${site.address}signed-in?state=only`);
  await expect.poll(() => popup.url()).toContain('state=only');
  await popup.close();
  expect(await answer).toEqual({ success: false, error: 'user_cancelled' });
});

test('an error page is shown if the sign-in page cannot be reached', async ({ host: { app, page } }) => {
  const opened = app.waitForEvent('window');
  page
    .evaluate(() =>
      window.hostBridge?.invoke('create-oauth-window', 'http://127.0.0.1:9/', 'http://a.example/'),
    )
    .catch(() => {});
  await expect((await opened).getByRole('heading')).toHaveText('网页没有打开');
});

test('a sign-in page that never responds can be closed', async ({ host: { app, page, site } }) => {
  const answer = page.evaluate(
    (address) => window.hostBridge?.invoke('create-oauth-window', `${address}silent`, address),
    site.address,
  );
  const isShown = () =>
    app.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows().every((window) => window.isVisible()));
  await expect.poll(() => app.windows().length).toBe(2);
  await expect.poll(isShown).toBe(true);
  await app.evaluate(({ BrowserWindow }) =>
    BrowserWindow.getAllWindows()
      .find((window) => window.getParentWindow())
      ?.close(),
  );
  expect(await answer).toEqual({ success: false, error: 'user_cancelled' });
});
