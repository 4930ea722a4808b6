import { describe, expect, it } from 'vitest';
import { parseExpiresAt, pickSession } from './exchange-handoff-code';
import { isReadonlyRefusal } from './handoff-reply';

const at = '2030-01-02T03:04:05.000Z';
const seconds = Date.parse(at) / 1000;

it.each([
  [seconds, at],
  [seconds * 1000, at],
  [String(seconds), at],
  ['2030-01-02T04:04:05+01:00', at],
  [' ', undefined],
  ['soon', undefined],
  [null, undefined],
])('reads the expiry %j', (value, expected) => expect(parseExpiresAt(value)).toBe(expected));

describe('a view session', () => {
  it('is read from the inner and the outer record', () => {
    const reply = {
      data: { token: ' t ', profile: { userId: 'u' } },
      view_token: 'outer',
      expires_at: seconds,
    };
    expect(pickSession(reply)).toEqual({ token: ' t ', userId: 'u', expiresAt: at });
  });
  it.each([
    { token: 't', user_id: 7, expires_at: seconds },
    { token: ' ', user_id: 'u', expires_at: seconds },
    { data: { token: 't', user_id: 'u', expires_at: 'soon' }, expires_at: seconds },
    null,
  ])('is missing in %j', (reply) => expect(pickSession(reply)).toBeNull());
});

it.each([
  [400, { code: 20003 }, false, true],
  [400, { code: '20003' }, true, false],
  [403, { code: '20003' }, true, true],
  [403, { code: 20001 }, true, true],
  [403, { code: 20001 }, false, false],
  [403, { error_code: 40001 }, true, false],
  [403, { error: { code: 29999 } }, true, true],
  [403, { code: '' }, true, false],
  [403, 'no', true, false],
])('%i with %j while viewing (%s) is a read-only refusal: %s', (status, body, viewing, expected) =>
  expect(isReadonlyRefusal(status, body, viewing)).toBe(expected),
);
