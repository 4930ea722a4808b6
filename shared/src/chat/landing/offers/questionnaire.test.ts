import { expect, it } from 'vitest';
import { largeCardWidth } from './ChatPromoActions';
import { questionnaireAddress } from './questionnaire';

const daysAgo = (days: number): string =>
  new Date(Date.now() - days * 86_400_000).toISOString().replace('Z', '');

it.each([
  [daysAgo(2), 150, 'new-user'],
  [daysAgo(2), 99, 'old-user'],
  [daysAgo(4), 150, 'old-user'],
  [undefined, 150, 'old-user'],
  ['neulich', 150, 'old-user'],
])('a user registered at %s with %i points gets the questionnaire for a %s', (registered, points, kind) => {
  const address = new URL(questionnaireAddress('u 1&x', registered, points) ?? '');
  expect(address.pathname).toContain(kind);
  expect(address.searchParams.get('prefill_user_id')).toBe('u 1&x');
});

it.each([
  [0, 480],
  [250, 240],
  [400, 368],
  [1600, 480],
])('in a chat %i px wide the announcement has %i px', (content, width) =>
  expect(largeCardWidth(content)).toBe(width),
);
