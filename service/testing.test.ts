// @vitest-environment jsdom
import '../tools/build/client-test-setup';
import { expect, test } from 'vitest';
import { getEnvVar } from '@/core/settings';
import { Call } from './core/call';
import { createService } from './core/service';
import { toNodeBody } from './page-requests';
import { testService } from './testing';

const service = testService({ as: 'complete' });
const rest = getEnvVar('SSE_BASE_URL', '');
const headers = () => ({ authorization: `Bearer ${localStorage.getItem('sw.auth.access_token')}` });

test('the client reaches the service at the address in its settings', async () => {
  const response = await fetch(`${rest}/chats`, {
    method: 'POST',
    headers: { ...headers(), 'Content-Type': 'application/json' },
    body: JSON.stringify({ name: '你好' }),
    signal: new AbortController().signal,
  });
  expect(response.status).toBe(201);
  expect(service.sent('POST /chats')).toEqual([{ name: '你好' }]);
  service.faults.add({ path: '/*', offline: true });
  await expect(fetch(`${rest}/chats`, { headers: headers() })).rejects.toThrow('Failed to fetch');
});

test('uploads from the page arrive intact in a fresh world', async () => {
  expect((await (await fetch(`${rest}/chats`, { headers: headers() })).json()).total).toBe(30);
  const storage = rest.replace('/web', '/storage/v1/object');
  const file = new File([new Uint8Array([0, 200, 13])], 'a.png', { type: 'image/png' });
  const upload = new XMLHttpRequest();
  upload.open('POST', `${storage}/chat-image/a.png`);
  upload.setRequestHeader('authorization', headers().authorization);
  upload.send(file);
  await new Promise((loaded) => upload.addEventListener('load', loaded));
  expect(upload.status).toBe(200);
  const stored = await fetch(`${storage}/public/chat-image/a.png`);
  expect(new Uint8Array(await stored.arrayBuffer())).toEqual(new Uint8Array([0, 200, 13]));
  expect(stored.headers.get('content-type')).toBe('image/png');
});

test('a route can read a form with files', async () => {
  const form = new FormData();
  form.append('paths', '目录/a.txt');
  form.append('files', new File(['报价'], '报价.txt', { type: 'text/plain' }));
  const request = new Request('http://x.test', { method: 'POST', body: await toNodeBody(form) });
  const raw = new Uint8Array(await request.clone().arrayBuffer());
  const call = new Call(createService(), request, '', '/', {}, raw, undefined);
  const {
    files: [file],
    texts,
  } = await call.form();
  expect([file?.name, await file?.text(), texts('paths')]).toEqual(['报价.txt', '报价', ['目录/a.txt']]);
});

test('an aborted request rejects as in the browser', async () => {
  service.faults.add({ path: '/chats', slow: 10_000 });
  const stop = new AbortController();
  const pending = fetch(`${rest}/chats`, { headers: headers(), signal: stop.signal });
  stop.abort();
  await expect(pending).rejects.toMatchObject({ name: 'AbortError' });
});
