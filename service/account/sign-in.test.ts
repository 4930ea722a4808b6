import { expect, test } from 'vitest';
import { createService } from '../core/service';
import { ACCOUNTS } from './seed';

function client() {
  const service = createService();
  let token = '';
  const ask = async (method: string, path: string, body?: unknown) => {
    const response = await service.fetch(
      new Request(`http://x.test${path}`, {
        method,
        headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
        ...(body ? { body: JSON.stringify(body) } : {}),
        redirect: 'manual',
      }),
    );
    const location = response.headers.get('location');
    if (location)
      return { status: response.status, body: Object.fromEntries(new URL(location).searchParams) };
    const read = await response.json();
    if (read.access_token) token = read.access_token;
    return { status: response.status, body: read };
  };
  return { service, ask };
}

test.each([
  ['any six digits', '/web/auth/login-otp', { type: 'phone', phone: '+8613800000001', token: '424242' }, 200],
  ['000000', '/web/auth/login-otp', { type: 'phone', phone: '+8613800000001', token: '000000' }, 400],
  [
    'a listed password account',
    '/web/auth/login',
    { email: 'password@lance.example', password: '123456' },
    200,
  ],
  [
    'a password for an unlisted one',
    '/web/auth/login',
    { email: 'complete@lance.example', password: '123456' },
    400,
  ],
  ['a made-up WeChat code', '/web/auth/login-wechat-code-web', { code: 'guess' }, 400],
])('sign-in with %s', async (_what, path, body, status) => {
  expect((await client().ask('POST', path, body)).status).toBe(status);
});

test('merging a new WeChat account into an older one moves its data', async () => {
  const { ask } = client();
  const query = new URLSearchParams({
    redirect_uri: 'https://site.example/chat',
    state: 's1',
    user: 'wx-guest',
  });
  const refused = await ask('GET', `/wechat/answer?${query}&agreed=no`);
  expect(refused.body).toMatchObject({ error: 'access_denied', state: 's1' });
  const { code, state } = (await ask('GET', `/wechat/answer?${query}&agreed=yes`)).body;
  expect(state).toBe('s1');
  const { user_id } = (await ask('POST', '/web/auth/login-wechat-code-web', { code })).body;
  expect((await ask('POST', '/web/auth/login-wechat-code-web', { code })).status).toBe(400);
  await ask('POST', '/web/chats', { name: '合并前' });

  const found = await ask('POST', '/web/auth/wechat-bind-lookup', { phone: '+8613800000002' });
  expect(found.body).toMatchObject({ user_id: ACCOUNTS.newcomer.user_id, masked_phone: '138****0002' });
  const merged = await ask('POST', '/web/auth/wechat-bind-account', {
    user_id: found.body.user_id,
    otp: '123456',
  });
  expect(merged.body.user_id).toBe(ACCOUNTS.newcomer.user_id);
  expect((await ask('GET', '/web/chats')).body.data).toMatchObject([{ name: '合并前' }]);
  expect((await ask('GET', `/web/user-info/${user_id}`)).status).toBe(403);
});
