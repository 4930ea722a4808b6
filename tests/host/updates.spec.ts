import { appendFileSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ElectronApplication, Page } from '@playwright/test';
import type { Updater, UpdaterReport } from '../../main/updater';
import { expect, nextPage, test, type Host } from './host';

type SimulatedUpdater = Updater & {
  report(event: UpdaterReport): void;
  step(what: string): void;
  failure: string;
};
declare const simulatedUpdater: SimulatedUpdater;

test.use({ hostEnv: { LANCE_UPDATER: join(import.meta.dirname, 'simulated-updater.cjs') } });

const report = (app: ElectronApplication, event: UpdaterReport) =>
  app.evaluate((_electron, told) => simulatedUpdater.report(told), event);
const install = (page: Page) => page.evaluate(() => window.hostBridge?.invoke('app-update-install'));

/** Records the shutdown steps in a file, because the process exits after the last one. */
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
    simulatedUpdater.step = step;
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

test('installs once, in the right order, and exits even if the installer does not quit the application', async ({
  host,
}) => {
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

test('a reloaded page is told about a downloaded update, and whether it was deferred', async ({
  host: { app, page },
}) => {
  /** Reloads the page and returns the statuses that it receives on subscribing. */
  const statusesAfterReload = async () => {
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
  expect(await statusesAfterReload()).toEqual([ready]);
  await page.evaluate(() => window.hostBridge?.invoke('app-update-defer-install'));
  expect(await statusesAfterReload()).toEqual([{ ...ready, deferred: true }]);
});

test('a deferred update is installed on quitting once the page allows closing, unless a newer one was downloaded', async ({
  host,
}) => {
  const { app, page } = host;
  const steps = await recordSteps(host);
  const defer = () => page.evaluate(() => window.hostBridge?.invoke('app-update-defer-install'));
  await report(app, { type: 'downloaded', version: '2.0.0' });
  expect(await defer()).toEqual({ ok: true });
  await report(app, { type: 'downloaded', version: '2.0.1' });
  expect(await app.evaluate(() => simulatedUpdater.installOnQuit)).toBe(false);
  expect(await defer()).toEqual({ ok: true });
  // Without this listener Playwright would dismiss the dialog itself.
  page.on('dialog', () => {});
  await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()));
  // Browsers ignore `beforeunload` unless the user has interacted with the page.
  await page.mouse.click(5, 5);
  const quit = (answer: string) =>
    app.evaluate(({ app: host_, dialog }, text) => {
      simulatedUpdater.failure = 'refused';
      const showMessageBoxSync = (_over: unknown, { buttons }: { buttons: string[] }) => {
        simulatedUpdater.step(text);
        return buttons.indexOf(text);
      };
      Object.assign(dialog, { showMessageBoxSync });
      host_.quit();
    }, answer);
  await quit('留下');
  await expect.poll(steps).toEqual(['留下']);
  // Until the page has received this answer, it is not asked again.
  await page.evaluate(() => {});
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

test('a failed installation reopens the window and reports the error', async ({ host: { app, page } }) => {
  await report(app, { type: 'downloaded', version: '2.0.0' });
  await app.evaluate(() => {
    simulatedUpdater.failure = 'no space left';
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
