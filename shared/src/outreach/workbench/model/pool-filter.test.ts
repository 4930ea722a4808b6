import { expect, it } from 'vitest';
import {
  buildOutreachPoolFilterQuery,
  countOutreachAdvancedFilterDimensions,
  EMPTY_OUTREACH_POOL_FILTER as EMPTY,
  isSameOutreachPoolFilter,
  listOutreachPoolFilterDimensions,
} from './pool-filter';

it('converts a filter to a query without blank texts and invalid dates', () => {
  const filter = {
    ...EMPTY,
    companyNameKeyword: ' ',
    enrolledFrom: '2026-03-01',
    enrolledTo: '2026-13-01',
    priorities: ['p1'],
    contactMining: ['mined_success', 'not_mined'],
  };
  expect(buildOutreachPoolFilterQuery(filter)).toMatchObject({
    company_name: '',
    enrolled_from: new Date(2026, 2, 1).toISOString(),
    enrolled_to: undefined,
    priorities: ['P1'],
    key_contact_statuses: ['has_contacts', 'not_mined'],
  });
});

it('lists the active conditions, and counts them without the status', () => {
  const filter = {
    ...EMPTY,
    poolStatuses: ['paused'],
    companyNameKeyword: ' ',
    enrolledFrom: '2026-03-01',
    enrolledTo: '2026-03-31',
    contactMining: ['not_mined'],
  };
  expect(listOutreachPoolFilterDimensions(filter)).toEqual([
    '触达池状态',
    '加入触达池时间',
    '关键联系人·挖掘状态',
  ]);
  expect(countOutreachAdvancedFilterDimensions(filter)).toBe(2);
});

it('compares filters regardless of the order of chosen values', () => {
  const filter = { ...EMPTY, tagIds: [1, 2] };
  expect(isSameOutreachPoolFilter(filter, { ...EMPTY, tagIds: [2, 1] })).toBe(true);
  expect(isSameOutreachPoolFilter(filter, { ...EMPTY, tagIds: [2, 3] })).toBe(false);
});
