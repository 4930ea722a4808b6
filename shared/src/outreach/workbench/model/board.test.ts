import { expect, it } from 'vitest';
import { resolveWorkbenchEmptySurface } from './empty-surface';
import {
  buildOutreachPoolFilterQuery,
  countOutreachAdvancedFilterDimensions,
  EMPTY_OUTREACH_POOL_FILTER as EMPTY,
  isSameOutreachPoolFilter,
  listOutreachPoolFilterDimensions,
} from './pool-filter';

const pool = {
  poolAllCount: 9,
  pendingCount: 0,
  selectedStatuses: ['pending_approval'],
  hasNonStatusFilters: false,
  visibleCount: 0,
  isPlanning: false,
  prospectTotal: 4,
};
it.each([
  [{ visibleCount: 1 }, null],
  [{ hasNonStatusFilters: true, isPlanning: true }, 'filtered_empty'],
  [{ isPlanning: true, poolAllCount: 0 }, 'planning'],
  [{ poolAllCount: 0 }, 'empty_with_prospects'],
  [{ poolAllCount: 0, prospectTotal: 0 }, 'empty_no_prospects'],
  [{}, 'pending_done_banner'],
  [{ pendingCount: 2 }, 'status_empty_pending'],
  [{ selectedStatuses: ['in_progress'] }, 'status_empty_approved'],
  [{ selectedStatuses: ['paused'] }, 'status_empty_paused'],
  [{ selectedStatuses: ['paused', 'in_progress'] }, 'empty_with_prospects'],
])('chooses the empty state for %o', (state, surface) => {
  expect(resolveWorkbenchEmptySurface({ ...pool, ...state })).toBe(surface);
});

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
