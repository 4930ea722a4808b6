import type { Cookie } from 'electron';
import { expect, test } from 'vitest';
import { asPersistentCookie } from './persistent-cookie';

const now = new Date('2026-01-31T08:00:00');
const cookie: Cookie = { name: 'sid', value: 'v', domain: 'mail.example', sameSite: 'lax' };

test('a session cookie gets 30 days and keeps its other properties', () => {
  expect(asPersistentCookie({ ...cookie, path: '/app', secure: true, httpOnly: true }, now)).toEqual({
    ...cookie,
    url: 'https://mail.example/app',
    path: '/app',
    secure: true,
    httpOnly: true,
    expirationDate: new Date('2026-03-02T08:00:00').getTime() / 1000,
  });
});

test('a domain with a leading dot is set through its www host', () => {
  expect(asPersistentCookie({ ...cookie, domain: '.mail.example' }, now)).toMatchObject({
    url: 'http://www.mail.example/',
    domain: '.mail.example',
  });
});

test.each([{ expirationDate: 1 }, { value: '' }, { domain: '' }])('ignores a cookie with %o', (part) => {
  expect(asPersistentCookie({ ...cookie, ...part }, now)).toBeNull();
});
