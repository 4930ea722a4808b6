import { expect, test } from 'vitest';
import { readCompanies, readCompany } from './read-company';

test.each([
  [
    'null instead of lists',
    { tags: null, sea_groups: 'x', trade_presence: {} },
    { tags: null, sea_groups: null, trade_presence: null },
  ],
  [
    'invalid list entries',
    { tags: [null, { id: 1 }, { id: 2, name: '老客户' }] },
    { tags: [{ id: 2, name: '老客户' }] },
  ],
  [
    'numbers sent as text',
    { trade_presence: [{ total: '33' }, { total: 'viele' }] },
    { trade_presence: [{ total: 33 }, { total: null }] },
  ],
  [
    'numbers instead of trimmed text',
    { phone: 4155552671, key_contact: [{ name: 7 }, 'Ann'] },
    { phone: '4155552671', key_contact: [{ name: '7' }] },
  ],
  ['invalid flags', { is_read: 1, company_empty: 'true' }, { is_read: null, company_empty: null }],
  ['unknown fields', { rating: 5 }, { rating: 5 }],
])('parses a company with %s', (_, raw, expected) =>
  // Absent fields stay absent: they must not erase known values.
  expect(readCompany({ id: 1, ...raw })).toStrictEqual({ id: 1, ...expected }),
);

test('leaves invalid companies out of lists', () => {
  expect(readCompanies([null, 5, {}, { id: 'x' }, { id: 3 }])).toEqual([{ id: 3 }]);
  expect(readCompanies({})).toBeNull();
});
