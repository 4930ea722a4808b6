import { expect, test } from 'vitest';
import { readCompanies, readCompany } from './read-company';

test.each([
  [
    'nothing in place of lists',
    { tags: null, sea_groups: 'x', trade_presence: {} },
    { tags: null, sea_groups: null, trade_presence: null },
  ],
  [
    'broken entries of a list',
    { tags: [null, { id: 1 }, { id: 2, name: '老客户' }] },
    { tags: [{ id: 2, name: '老客户' }] },
  ],
  [
    'numbers sent as text',
    { trade_presence: [{ total: '33' }, { total: 'viele' }] },
    { trade_presence: [{ total: 33 }, { total: null }] },
  ],
  [
    'numbers where text is trimmed',
    { phone: 4155552671, key_contact: [{ name: 7 }, 'Ann'] },
    { phone: '4155552671', key_contact: [{ name: '7' }] },
  ],
  ['flags that are none', { is_read: 1, company_empty: 'true' }, { is_read: null, company_empty: null }],
  ['fields that nobody knows yet', { rating: 5 }, { rating: 5 }],
])('a company is let in with %s', (_, raw, expected) =>
  // Nothing else is added: what was not sent must not erase what is known.
  expect(readCompany({ id: 1, ...raw })).toStrictEqual({ id: 1, ...expected }),
);

test('what is no company stays out of lists', () => {
  expect(readCompanies([null, 5, {}, { id: 'x' }, { id: 3 }])).toEqual([{ id: 3 }]);
  expect(readCompanies({})).toBeNull();
});
