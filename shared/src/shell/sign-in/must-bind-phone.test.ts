import { expect, it } from 'vitest';
import { mustBindPhone } from './must-bind-phone';

it('does not ask while another user’s account is viewed', () => {
  const user = { user_id: 'u1', phone: '' };
  expect(mustBindPhone(user)).toBe(true);
  const expiresAt = new Date(Date.now() + 60_000).toISOString();
  const session = { token: 'token', userId: 'u1', expiresAt };
  sessionStorage.setItem('vostrel.view_session', JSON.stringify(session));
  expect(mustBindPhone(user)).toBe(false);
});
