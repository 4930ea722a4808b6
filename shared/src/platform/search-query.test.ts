import { expect, it } from 'vitest';
import { toSearchQuery } from './search-query';

it.each([
  [' www。acme．com ', 'acme.com'],
  ['https://www.acme.com/contact?x=1', 'acme.com'],
  ['Ann Lee <ann@acme.com>', 'ann@acme.com'],
  ['ann＠acme。com', 'ann@acme.com'],
  ['报价。LED 灯具', '报价。LED 灯具'],
  ['  ', undefined],
])('converts "%s" to the query %s', (typed, query) => {
  expect(toSearchQuery(typed)).toBe(query);
});
