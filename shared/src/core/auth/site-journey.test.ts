import { beforeEach, expect, it, vi } from 'vitest';
import type { AuthData } from '../session/auth-data';
import { canRecordWebsiteJourney, journeyPageId, recordWebsiteAccount } from './site-journey';

const data: AuthData = { accessToken: 't', refreshToken: 'r', userId: 'u', expiresAt: new Date() };
const sending = vi.fn<typeof fetch>();
beforeEach(() => {
  sending.mockReset();
  vi.stubGlobal('fetch', sending);
});

it.each([
  ['/pricing.html/', '/pricing'],
  ['/', '/'],
  ['/Pricing', '/'],
  [`/${'a'.repeat(101)}`, '/'],
])('normalises %s to %s', (path, page) => expect(journeyPageId(path)).toBe(page));

it('never sends the token to a service on another host', () => {
  expect(canRecordWebsiteJourney()).toBe(true);
  localStorage.setItem('vostrel.website.visitor', '{"id":"v"}');
  recordWebsiteAccount(data, 'login_success');
  expect(sending).not.toHaveBeenCalled();
});
