import { expect, nextPage, test } from './host';

/** Runs in a page. */
const callHost = () => window.hostBridge?.invoke('window-minimize').catch((error: Error) => error.message);

test('the page can use the bridge and its listed channels, but not Node.js', async ({ host: { page } }) => {
  const seen = await page.evaluate(async () => {
    const refused = await window.hostBridge
      ?.invoke('no-such-channel' as 'window-close')
      .catch((error: Error) => error.message);
    return {
      node: [typeof window.require, typeof window.process],
      development: window.hostBridge?.isDevelopment,
      refused,
      marked: /^[ -~]* Electron\/[ -~]*$/.test(navigator.userAgent),
    };
  });
  expect(seen).toEqual({
    node: ['undefined', 'undefined'],
    development: false,
    refused: 'The host has no channel "no-such-channel".',
    marked: true,
  });
});

test('only the client page can use the host channels', async ({ host: { app, page, site } }) => {
  const opened = nextPage(app);
  await app.evaluate(({ app: host, BrowserWindow }, url) => {
    const preload = `${host.getAppPath()}/dist/host/preload.cjs`;
    void new BrowserWindow({ webPreferences: { preload } }).loadURL(url);
  }, site.address);
  const stranger = await opened;
  expect(await stranger.evaluate(callHost)).toContain('This page may not ask the host.');
  expect(await page.evaluate(callHost)).toEqual({ ok: true });
});

test('session cookies of a partition are made persistent, debounced, and deleted when the partition is cleared', async ({
  host: { app, page },
}) => {
  const partition = 'persist:main-window';
  const setCookie = (value: string) =>
    app.evaluate(
      ({ session }, [name, text]) =>
        session.fromPartition(name).cookies.set({ url: 'https://mail.example/', name: 'sid', value: text }),
      [partition, value] as const,
    );
  const expiries = () =>
    app.evaluate(async ({ session }, name) => {
      const cookies = await session.fromPartition(name).cookies.get({ name: 'sid' });
      return cookies.map(({ value, expirationDate = 0 }) => [
        value,
        Math.round((expirationDate - Date.now() / 1000) / 86_400),
      ]);
    }, partition);

  await setCookie('one');
  const restore = () =>
    page.evaluate((name) => window.hostBridge?.invoke('restore-session-cookies', name), partition);
  expect(await restore()).toEqual({ success: true, convertedCount: 1 });
  expect(await expiries()).toEqual([['one', 30]]);
  expect(await restore()).toEqual({ success: true, convertedCount: 0 });

  await page.evaluate((name) => window.hostBridge?.invoke('setup-cookie-persistence', name), partition);
  await setCookie('two');
  await setCookie('three');
  await expect.poll(expiries).toEqual([['three', 30]]);

  const clear = page.evaluate((name) => window.hostBridge?.invoke('clear-webview-storage', name), partition);
  expect(await clear).toEqual({ success: true });
  expect(await expiries()).toEqual([]);
});

test('clearing the storage of embedded pages also clears the HTTP cache of every partition', async ({
  host: { app, page },
}) => {
  const partitions = ['persist:main-window', 'persist:url-preview'];
  await app.evaluate(({ session }, names) => {
    const emptied: string[] = [];
    Object.assign(globalThis, { emptied });
    for (const name of names)
      Object.assign(session.fromPartition(name), {
        clearStorageData: async () => {},
        clearCache: async () => void emptied.push(name),
      });
  }, partitions);
  await page.evaluate((name) => window.hostBridge?.invoke('clear-webview-storage', name), partitions[1]);
  expect(await app.evaluate(() => (globalThis as unknown as { emptied: string[] }).emptied)).toEqual(
    partitions,
  );
});

test('clicking a notification restores the window and reports its id', async ({ host: { app, page } }) => {
  await app.evaluate(({ Notification }) => {
    Object.assign(Notification.prototype, {
      show() {
        Object.assign(globalThis, { shown: this });
      },
    });
  });
  const clicked = await page.evaluateHandle(() => {
    const ids: string[] = [];
    window.hostBridge?.on('app-notification-clicked', (_event, { id }) => ids.push(id));
    return ids;
  });
  const show = (id: string) =>
    page.evaluate((name) => window.hostBridge?.invoke('app-show-notification', { id: name }), id);
  const click = () =>
    app.evaluate(() => (globalThis as unknown as { shown: NodeJS.EventEmitter }).shown.emit('click'));
  expect(await show('chat-7')).toEqual({ ok: true });
  const own = await app.browserWindow(page);
  await own.evaluate((it) => it.minimize());
  await expect.poll(() => own.evaluate((it) => it.isMinimized())).toBe(true);
  await click();
  await click(); // Windows may report the same click twice.
  await show('chat-8');
  await click();
  await expect.poll(() => clicked.jsonValue()).toEqual(['chat-7', 'chat-8']);
  await expect.poll(() => own.evaluate((it) => it.isMinimized())).toBe(false);

  // As on macOS, the application keeps running after its window is closed.
  await show('chat-9');
  await app.evaluate(
    ({ app: host }) => void host.removeAllListeners('window-all-closed').on('window-all-closed', () => {}),
  );
  const closed = page.waitForEvent('close');
  await own.evaluate((it) => it.destroy());
  await closed;
  const opened = nextPage(app);
  await click();
  expect(await (await opened).title()).toBe('client');
});
