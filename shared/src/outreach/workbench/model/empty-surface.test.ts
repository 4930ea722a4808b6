import { expect, it } from 'vitest';
import { resolveWorkbenchEmptySurface } from './empty-surface';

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
  [{ selectedStatuses: ['paused', 'in_progress'] }, 'filtered_empty'],
])('chooses the empty state for %o', (state, surface) => {
  expect(resolveWorkbenchEmptySurface({ ...pool, ...state })).toBe(surface);
});
