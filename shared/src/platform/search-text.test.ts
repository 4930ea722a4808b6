import { expect, it } from 'vitest';
import { searchText } from './search-text';

it.each([
  [' www。acme．com ', 'acme.com'],
  ['https://www.acme.com/contact?x=1', 'acme.com'],
  ['Ann Lee <ann@acme.com>', 'ann@acme.com'],
  ['ann＠acme。com', 'ann@acme.com'],
  ['报价。LED 灯具', '报价。LED 灯具'],
  ['  ', undefined],
])('asks the service for "%s" as %s', (typed, asked) => {
  expect(searchText(typed)).toBe(asked);
});
