import { expect, test } from 'vitest';
import { readOAuthCallback } from './oauth-callback';

const CALLBACK = 'https://www.lance.example/wechat/callback';
const code = (values: object) => ({
  code: null,
  state: null,
  error: null,
  errorDescription: null,
  ...values,
});

test.each([
  ['?code=c&state=s', code({ code: 'c', state: 's' })],
  ['/?code=c', code({ code: 'c' })],
  ['?error=access_denied&error_description=no', code({ error: 'access_denied', errorDescription: 'no' })],
  ['?state=s', null],
  ['-other?code=c', null],
  ['#access_token=a&refresh_token=r', { accessToken: 'a', refreshToken: 'r', expiresAt: null }],
  ['?access_token=a&expires_at=9', { accessToken: 'a', refreshToken: '', expiresAt: '9' }],
  ['?access_token=', null],
])('%s', (rest, data) => {
  expect(readOAuthCallback(CALLBACK + rest, CALLBACK)).toEqual(data);
});

test('ignores callback parameters on other addresses', () => {
  for (const address of [
    'https://open.example/?access_token=a',
    'https://www.lance.example.evil.example/wechat/callback?code=c',
    `https://open.example/login?next=${CALLBACK}?code=c`,
    'not an address',
  ])
    expect(readOAuthCallback(address, CALLBACK)).toBeNull();
});
