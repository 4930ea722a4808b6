import { appendFileSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ElectronApplication, Page } from '@playwright/test';
import type { Updater, UpdaterReport } from '../../main/updater';
import { expect, nextPage, test, type Host } from './host';

type PlayedUpdater = Updater & {
  report(event: UpdaterReport): void;
  step(what: string): void;
  failure: string;
};
declare const playedUpdater: PlayedUpdater;

test.use({ hostEnv: { LANCE_UPDATER: join(import.meta.dirname, 'played-updater.cjs') } });

const report = (app: ElectronApplication, event: UpdaterReport) =>
  app.evaluate((_electron, told) => playedUpdater.report(told), event);
const install = (page: Page) => page.evaluate(() => window.hostBridge?.invoke('app-update-install'));

/** Writes each step of taking the host down into a file, since the process ends with the last one. */
async function recordSteps({ app, page, folder }: Host): Promise<() => string[]> {
  const file = join(folder, 'steps');
  await page.exposeFunction('note', (step: string) => appendFileSync(file, `${step}\n`));
  await page.evaluate(() => {
    window.hostBridge?.on('app-update-preparing-install', () => {
      void (globalThis as unknown as { note(step: string): Promise<void> })
        .note('client released')
        .then(() => window.hostBridge?.invoke('app-update-preparing-install-ack'));
    });
  });
  await app.evaluate(({ BrowserWindow, session }, log) => {
    const step = (what: string) => process.getBuiltinModule('fs').appendFileSync(log, `${what}\n`);
    playedUpdater.step = step;
    for (const window of BrowserWindow.getAllWindows()) window.on('closed', () => step('window closed'));
    for (const name of ['', 'main-window', 'brisvane-background', 'url-preview']) {
      const partition = name ? session.fromPartition(`persist:${name}`) : session.defaultSession;
      partition.closeAllConnections = async () => step(`connections of ${name || 'default'}`);
    }
  }, file);
  appendFileSync(file, '');
  return () => readFileSync(file, 'utf8').trim().split('\n');
}

const TEARDOWN = [
  'client released',
  'window closed',
  'connections of default',
  'connections of main-window',
  'connections of brisvane-background',
  'connections of url-preview',
  `install ${JSON.stringify({ silent: process.platform !== 'win32', runAfter: true })}`,
];

test('installs in order, once, and ends even when the installer does not end it', async ({ host }) => {
  const steps = await recordSteps(host);
  const ended = new Promise((resolve) => host.app.process().on('exit', resolve));
  expect(await install(host.page)).toEqual({ ok: false, error: 'not-downloaded' });
  await report(host.app, { type: 'downloaded', version: '2.0.0' });
  await report(host.app, { type: 'available', version: '2.0.1' });
  expect(await install(host.page)).toEqual({ ok: false, error: 'not-downloaded' });
  await report(host.app, { type: 'downloaded', version: '2.0.1' });
  expect(await Promise.all([install(host.page), install(host.page)])).toEqual([{ ok: true }, { ok: true }]);
  expect(await ended).toBe(0);
  expect(steps()).toEqual(TEARDOWN);
});

test('a page that is loaded again is told of a finished download, until it is put off', async ({
  host: { app, page },
}) => {
  /** The status that waited for the page, told as soon as it listens. */
  const toldAfterReload = async () => {
    await page.reload();
    return page.evaluate(async () => {
      const told: unknown[] = [];
      window.hostBridge?.on('app-update-status', (_event, payload) => told.push(payload));
      await window.hostBridge?.invoke('app-update-preparing-install-ack');
      return told;
    });
  };
  const ready: UpdaterReport = { type: 'downloaded', version: '2.0.0' };
  await report(app, ready);
  expect(await toldAfterReload()).toEqual([ready]);
  await page.evaluate(() => window.hostBridge?.invoke('app-update-defer-install'));
  expect(await toldAfterReload()).toEqual([]);
});

test('a deferred update installs on quitting, once the page lets go, unless a newer one came meanwhile', async ({
  host,
}) => {
  const { app, page } = host;
  const steps = await recordSteps(host);
  const defer = () => page.evaluate(() => window.hostBridge?.invoke('app-update-defer-install'));
  await report(app, { type: 'downloaded', version: '2.0.0' });
  expect(await defer()).toEqual({ ok: true });
  await report(app, { type: 'downloaded', version: '2.0.1' });
  expect(await app.evaluate(() => playedUpdater.installOnQuit)).toBe(false);
  expect(await defer()).toEqual({ ok: true });
  // Playwright would answer in the host's place.
  page.on('dialog', () => {});
  await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()));
  // Only a page that was used may hold back its closing.
  await page.mouse.click(5, 5);
  const quit = (answer: string) =>
    app.evaluate(({ app: host_, dialog }, text) => {
      playedUpdater.failure = 'refused';
      const showMessageBoxSync = (_over: unknown, { buttons }: { buttons: string[] }) => {
        playedUpdater.step(text);
        return buttons.indexOf(text);
      };
      Object.assign(dialog, { showMessageBoxSync });
      host_.quit();
    }, answer);
  await quit('留下');
  await expect.poll(steps).toEqual(['留下']);
  const ended = new Promise((resolve) => app.process().on('exit', resolve));
  await quit('离开');
  expect(await ended).toBe(0);
  expect(steps()).toEqual(['留下', '离开', ...TEARDOWN.slice(1)]);
});

test('a deferred update does not hold up the shutdown of the machine', async ({ host }) => {
  const steps = await recordSteps(host);
  await report(host.app, { type: 'downloaded', version: '2.0.0' });
  await host.page.evaluate(() => window.hostBridge?.invoke('app-update-defer-install'));
  const ended = new Promise((resolve) => host.app.process().on('exit', resolve));
  await host.app.evaluate(({ app, powerMonitor }) => {
    powerMonitor.emit('shutdown');
    app.quit();
  });
  expect(await ended).toBe(0);
  expect(steps()).toEqual(['window closed']);
});

test('an installation that fails brings the window back with the reason', async ({ host: { app, page } }) => {
  await report(app, { type: 'downloaded', version: '2.0.0' });
  await app.evaluate(() => {
    playedUpdater.failure = 'no space left';
  });
  const reopened = nextPage(app);
  expect(await install(page)).toEqual({ ok: true });
  const again = await reopened;
  const status = await again.evaluate(
    () =>
      new Promise((resolve) =>
        window.hostBridge?.on('app-update-status', (_event, payload) => resolve(payload)),
      ),
  );
  expect(status).toEqual({ type: 'error', error: 'no space left' });
  expect(await again.evaluate(() => window.hostBridge?.invoke('app-update-check'))).toEqual({
    ok: false,
    error: 'no space left',
  });
});
