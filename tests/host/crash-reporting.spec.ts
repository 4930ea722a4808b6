import { existsSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { expect, test } from './host';

const received: string[] = [];
let isSilent = false;
const server = createServer((request, response) => {
  request.setEncoding('utf8').on('data', (text: string) => received.push(text));
  request.on('end', () => isSilent || response.end('{}'));
});
await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
const { port } = server.address() as AddressInfo;
test.afterAll(() => {
  server.close();
  server.closeAllConnections();
});

test.use({
  hostEnv: { LANCE_DEPLOYMENT: JSON.stringify({ CRASH_REPORT_DSN: `http://key@127.0.0.1:${port}/7` }) },
});

test('errors of the host are reported without codes and tokens', async ({ host: { app } }) => {
  await app.evaluate(() => {
    setTimeout(() => {
      void Promise.reject(
        new Error('failed at https://x.example/back?code=SECRET&page=2#access_token=SECRET'),
      );
    });
  });
  await expect.poll(() => received.join('')).toContain('failed at https://x.example/back');
  expect(received.join('')).not.toContain('SECRET');
});

test('the page may use the JS self-profiling API', async ({ host: { page } }) => {
  const samples = await page.evaluate(`new Profiler({ sampleInterval: 10, maxBufferSize: 100 }).stop()`);
  expect(samples).toHaveProperty('frames');
});

test('opening the application while the old process is still sending reports relaunches it', async ({
  host: { app, folder },
}) => {
  isSilent = true;
  const mark = join(folder, 'relaunched');
  const ended = new Promise((resolve) => app.process().on('exit', resolve));
  await app.evaluate(({ app: host, BrowserWindow }, file) => {
    host.relaunch = () => process.getBuiltinModule('fs').writeFileSync(file, '');
    host.on('will-quit', () => setImmediate(() => host.emit('second-instance')));
    BrowserWindow.getAllWindows()[0]?.close();
  }, mark);
  await ended;
  expect(existsSync(mark)).toBe(true);
});
