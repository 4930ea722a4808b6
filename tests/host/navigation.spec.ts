import type { ElectronApplication } from '@playwright/test';
import { expect, nextPage, test } from './host';

/** Puts a list in place of the system's browser and mail program. */
async function listenOutside(app: ElectronApplication): Promise<() => Promise<string[]>> {
  await app.evaluate(({ shell }) => {
    const opened: string[] = [];
    Object.assign(globalThis, { opened });
    Object.assign(shell, { openExternal: async (url: string) => void opened.push(url) });
  });
  return () => app.evaluate(() => (globalThis as unknown as { opened: string[] }).opened);
}

test('the page stays; web and mail addresses go to the system, others nowhere', async ({
  host: { app, page, site },
}) => {
  const opened = await listenOutside(app);
  const refused = await page.evaluate(async (away) => {
    const windows = [away, 'MAILTO:a@b.example', 'ftp://files.example/', 'file:///etc/passwd'].map((url) =>
      window.open(url),
    );
    for (const url of [`${away}left`, 'file:///etc/passwd', 'other.html']) {
      location.assign(url);
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    return windows;
  }, site.address);
  expect(refused).toEqual([null, null, null, null]);
  await expect
    .poll(async () => (await opened()).toSorted())
    .toEqual([site.address, `${site.address}left`, 'mailto:a@b.example']);
  expect(await page.title()).toBe('client');
  expect(app.windows()).toHaveLength(1);
  await page.evaluate(() => location.assign('#/chat?id=1'));
  await page.reload();
  expect(await page.evaluate(() => typeof window.hostBridge)).toBe('object');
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

test('an embedded page gets no preload but the guest bridge', async ({ host: { app, page } }) => {
  const window = await app.browserWindow(page);
  const attach = (preload: string) =>
    window.evaluate((own, file) => {
      const preferences = { preload: file, nodeIntegration: true, contextIsolation: false };
      own.webContents.emit('will-attach-webview', {}, preferences, {});
      return preferences;
    }, preload);
  const bridge = await app.evaluate(({ app: host }) => `${host.getAppPath()}/dist/host/guest-preload.cjs`);
  expect(await attach('/tmp/evil.js')).not.toHaveProperty('preload');
  expect(await attach(bridge)).toMatchObject({
    preload: bridge,
    nodeIntegration: false,
    contextIsolation: true,
  });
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

test('closing the sign-in window cancels', async ({ host: { app, page, site } }) => {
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
