import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { readTables } from './prospects/import/tables';
import { startServer } from './server';

const folder = mkdtempSync(join(tmpdir(), 'lance-service-'));
writeFileSync(
  join(folder, 'index.html'),
  '<script type="application/json" id="deployment">{}</script><script src="./main.js"></script>',
);
let server: Awaited<ReturnType<typeof startServer>>;
afterEach(() => server.close());

const post = (address: string, body: unknown, headers = {}) =>
  fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...headers },
    body: JSON.stringify(body),
  });
const signIn = async (world: string, phone = '+8613800000002') => {
  const response = await post(`${world}/web/auth/login-otp`, {
    type: 'phone',
    phone,
    token: '123456',
  });
  return { authorization: `Bearer ${(await response.json()).access_token}` };
};

test('worlds are separate, survive a restart with their files, and serve the client page', async () => {
  const dataFile = join(folder, 'data/world.json');
  server = await startServer({ dataFile, clientDir: folder });
  let world = `${server.origin}/w/one`;
  const headers = await signIn(world);
  const chats = (at: string) => fetch(`${at}/web/chats`, { headers });
  await post(`${world}/web/chats`, { name: '第一次' }, headers);
  const picture = new Uint8Array([0, 255, 10, 13]);
  await fetch(`${world}/storage/v1/object/avatars/a/b.png`, { method: 'POST', headers, body: picture });
  expect((await chats(`${server.origin}/w/two`)).status).toBe(401);
  await server.close();

  server = await startServer({ dataFile, clientDir: folder });
  world = `${server.origin}/w/one`;
  expect((await (await chats(world)).json()).data).toMatchObject([{ name: '第一次' }]);
  const stored = await fetch(`${world}/storage/v1/object/public/avatars/a/b.png`);
  expect(new Uint8Array(await stored.arrayBuffer())).toEqual(picture);

  const page = await (await fetch(`${world}/chat/42`)).text();
  expect(page).toContain(`"SSE_BASE_URL":"${world}/web"`);
  expect(page).toContain(`src="${world}/main.js"`);
  expect((await fetch(`${world}/..%2f..%2fpackage.json`)).status).toBe(404);
  rmSync(folder, { recursive: true });
});

test('the client may send requests from its own origin; an offline fault breaks the connection', async () => {
  server = await startServer();
  const world = `${server.origin}/w/cors`;
  const preflight = await fetch(`${world}/web/chats`, {
    method: 'OPTIONS',
    headers: { origin: 'app://client', 'access-control-request-headers': 'x-device-info' },
  });
  expect(preflight.headers.get('access-control-allow-origin')).toBe('app://client');
  expect(preflight.headers.get('access-control-allow-headers')).toContain('X-Device-Info');
  await post(`${world}/standin/faults`, { path: '/app-version', offline: true, times: 1 });
  await expect(fetch(`${world}/web/app-version`)).rejects.toThrow();
  expect((await fetch(`${world}/web/app-version`)).status).toBe(200);
});

test.each([
  [{ origin: 'https://evil.example' }, 403],
  [{ origin: 'null' }, 403],
  [{ host: 'evil.example' }, 403],
  [{ host: 'localhost:1', origin: 'http://localhost:5173' }, 200],
  [{ host: 'localhost:1', origin: 'https://client.app.localhost' }, 200],
])('a request with %j gets %i', async (headers, status) => {
  server = await startServer();
  // `fetch` does not send other hosts.
  const request = get(`${server.origin}/w/local/standin`, { headers });
  const [response] = (await once(request, 'response')) as [IncomingMessage];
  response.resume();
  expect(response.statusCode).toBe(status);
});

test('exports ten thousand companies listed in the URL as one workbook', async () => {
  server = await startServer();
  const world = `${server.origin}/w/export`;
  const headers = await signIn(world, '+8613800000008');
  const ids = Array.from({ length: 10_000 }, (_, index) => 1_000_000 + index);
  const response = await fetch(
    `${world}/web/prospect/companies/export?company_basic_ids=${ids.join('%2C')}`,
    {
      headers,
    },
  );
  const [rows] = readTables('all.xlsx', new Uint8Array(await response.arrayBuffer()));
  expect(rows).toHaveLength(ids.length + 1);
});
