import { spawn } from 'node:child_process';
import { createRequire } from 'node:module';
import { existsSync, mkdirSync, readdirSync, readFileSync, unlinkSync } from 'node:fs';
import { join } from 'node:path';
import { root } from '../../tools/setup.mjs';
import { expect, test } from './host';

test('opens at the default size, supports the title bar buttons, and quits when closed', async ({
  host: { app, page },
}) => {
  const own = await app.browserWindow(page);
  expect(await page.evaluate(() => [innerWidth, innerHeight])).toEqual([1400, 1000]);
  const maximized = () => own.evaluate((it) => it.isMaximized());
  const ask = (channel: 'window-maximize' | 'window-minimize' | 'window-close') =>
    page.evaluate((name) => window.hostBridge?.invoke(name), channel);
  await ask('window-maximize');
  await expect.poll(maximized).toBe(true);
  await ask('window-maximize');
  await expect.poll(maximized).toBe(false);
  await ask('window-minimize');
  await expect.poll(() => own.evaluate((it) => it.isMinimized())).toBe(true);
  const ended = new Promise((resolve) => app.process().on('exit', resolve));
  await own.evaluate((it) => it.show());
  await ask('window-close').catch(() => {});
  expect(await ended).toBe(0);
});

test('the minimum window size is limited to the work area of the screen', async ({ host: { app, page } }) => {
  const own = await app.browserWindow(page);
  const shrink = () => own.evaluate((it) => (it.setSize(100, 100), it.getSize()));
  expect(await shrink()).toEqual([800, 600]);
  await app.evaluate(({ screen }) => {
    const area = { x: 0, y: 0, width: 960, height: 492 };
    screen.getAllDisplays = () => [{ ...screen.getPrimaryDisplay(), workArea: area }];
    screen.emit('display-metrics-changed');
  });
  expect(await shrink()).toEqual([800, 492]);
});

test('a second instance restores the first window and exits', async ({ host: { app, page, env } }) => {
  const window = await app.browserWindow(page);
  await window.evaluate((own) => own.minimize());
  await expect.poll(() => window.evaluate((own) => own.isMinimized())).toBe(true);
  const second = spawn(String(createRequire(import.meta.url)('electron')), [root], { env });
  expect(await new Promise((resolve) => second.on('exit', resolve))).toBe(0);
  await expect.poll(() => window.evaluate((own) => own.isMinimized())).toBe(false);
  expect(app.windows()).toHaveLength(1);
});

test('a crashed page is reloaded automatically; if it then hangs, the user is asked', async ({
  host: { app, page },
}) => {
  const window = await app.browserWindow(page);
  const title = () =>
    window.evaluate((own) => own.webContents.executeJavaScript('document.title').catch(() => 'gone'));
  await app.evaluate(({ dialog }) => {
    const asked: string[][] = [];
    Object.assign(globalThis, { asked });
    Object.assign(dialog, {
      showMessageBox: async ({ buttons }: { buttons: string[] }) => {
        asked.push(buttons);
        return { response: 0 };
      },
    });
  });
  const asked = () => app.evaluate(() => (globalThis as unknown as { asked: string[][] }).asked);
  await window.evaluate((own) => own.webContents.executeJavaScript('document.title = "before"'));
  await window.evaluate((own) => own.webContents.forcefullyCrashRenderer());
  await expect.poll(title).toBe('client');
  expect(await asked()).toEqual([]);
  await window.evaluate((own) => own.webContents.emit('unresponsive'));
  await expect.poll(asked).toEqual([['重新加载', '退出']]);
  await expect.poll(title).toBe('client');
});

test('a page with unsaved work closes only after the user confirms', async ({ host: { app, page } }) => {
  const own = await app.browserWindow(page);
  const answerWith = (choice: string) =>
    app.evaluate(({ dialog }, text) => {
      const showMessageBoxSync = (over: { isMinimized(): boolean }, { buttons }: { buttons: string[] }) => {
        Object.assign(globalThis, { asked: !over.isMinimized() });
        return buttons.indexOf(text);
      };
      Object.assign(dialog, { showMessageBoxSync });
    }, choice);
  const wasAsked = () => app.evaluate(() => (globalThis as { asked?: boolean }).asked);
  // Without this listener Playwright would dismiss the dialog itself.
  page.on('dialog', () => {});
  await page.evaluate(() => {
    addEventListener('beforeunload', (event) => event.preventDefault());
    document.title = 'at work';
  });
  // Browsers ignore `beforeunload` unless the user has interacted with the page.
  await page.mouse.click(5, 5);
  await answerWith('留下');
  await own.evaluate((it) => it.minimize());
  await expect.poll(() => own.evaluate((it) => it.isMinimized())).toBe(true);
  await own.evaluate((it) => it.close());
  await expect.poll(wasAsked).toBe(true);
  // Electron emits this event for every window that is still open five seconds after `close()`.
  await own.evaluate((it) => it.emit('unresponsive'));
  await new Promise((r) => setTimeout(r, 1000));
  await expect(page).toHaveTitle('at work');
  await answerWith('离开');
  const ended = new Promise((resolve) => app.process().on('exit', resolve));
  await own.evaluate((it) => it.close()).catch(() => {});
  expect(await ended).toBe(0);
});

test('the user can quit if the page cannot be loaded', async ({ host: { app, page, folder } }) => {
  const ended = new Promise((resolve) => app.process().on('exit', resolve));
  await app.evaluate(({ dialog }) => {
    Object.assign(dialog, { showMessageBox: async () => ({ response: 1 }) });
  });
  unlinkSync(join(folder, 'index.html'));
  await page.reload().catch(() => {});
  expect(await ended).toBe(0);
});

test('a download is saved under its file name, and an error is shown if it cannot be written', async ({
  host: { app, page, folder },
}) => {
  await app.evaluate(({ dialog, session }, target) => {
    const told: string[] = [];
    Object.assign(globalThis, { told });
    const showMessageBox = async (_window: unknown, { message }: { message: string }) => {
      told.push(message);
      return { response: 0 };
    };
    Object.assign(dialog, { showMessageBox });
    session
      .fromPartition('persist:main-window')
      .on('will-download', (_event, item) => item.setSavePath(`${target}/${item.getFilename()}`));
  }, folder);
  const save = (name: string) =>
    page.evaluate((download) => {
      const link = document.createElement('a');
      Object.assign(link, { href: URL.createObjectURL(new Blob(['你好'])), download });
      link.click();
      return link.href;
    }, name);
  await page.evaluate(() => {
    const ended: unknown[] = [];
    Object.assign(globalThis, { ended });
    window.hostBridge?.on('app-download-ended', (_event, payload) => ended.push(payload));
  });
  const ends = () => page.evaluate(() => (globalThis as unknown as { ended: unknown[] }).ended);
  const file = join(folder, '客户名单.txt');
  const list = await save('客户名单.txt');
  await expect.poll(() => existsSync(file) && readFileSync(file, 'utf8')).toBe('你好');
  const told = () => app.evaluate(() => (globalThis as unknown as { told: string[] }).told);
  expect(await told()).toEqual([]);
  mkdirSync(join(folder, '报价.txt'));
  const quote = await save('报价.txt');
  await expect.poll(told).toEqual(['“报价.txt”没有保存']);
  expect(await ends()).toEqual([
    { address: list, isSaved: true },
    { address: quote, isSaved: false },
  ]);
});

test('local storage is written to disk soon after every change', async ({ host: { page, folder } }) => {
  const isOnDisk = (text: string) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).some(
      (file) => /Local Storage.*\.log$/.test(file) && readFileSync(join(folder, file)).includes(text),
    );
  for (const text of ['first words', 'second words', 'third words']) {
    await page.evaluate((value) => localStorage.setItem('draft', value), text);
    await expect.poll(() => isOnDisk(text)).toBe(true);
  }
});

test('the host keeps running after its terminal is closed', async ({ host: { app, page } }) => {
  const { stdout, stderr } = app.process();
  for (const read of [stdout, stderr]) read?.destroy();
  for (const line of ['first', 'second']) await app.evaluate((_electron, text) => console.info(text), line);
  expect(await page.evaluate(() => window.hostBridge?.invoke('window-maximize'))).toEqual({ ok: true });
});
