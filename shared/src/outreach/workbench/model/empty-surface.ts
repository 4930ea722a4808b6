interface Pool {
  /** Companies in any status. */
  poolAllCount: number;
  pendingCount: number;
  selectedStatuses: readonly string[];
  hasNonStatusFilters: boolean;
}

/** Whether to show that no company awaits approval any more. */
export function shouldShowZeroPendingBanner(pool: Pool): boolean {
  const { poolAllCount, pendingCount, selectedStatuses, hasNonStatusFilters } = pool;
  if (poolAllCount <= 0 || pendingCount > 0 || hasNonStatusFilters) return false;
  return selectedStatuses.every((status) => status === 'pending_approval');
}

export type WorkbenchEmptySurface =
  | 'filtered_empty'
  | 'planning'
  | 'empty_no_prospects'
  | 'empty_with_prospects'
  /** Nothing awaits approval any more. */
  | 'pending_done_banner'
  /** The list is empty, although the service still counts companies that await approval. */
  | 'status_empty_pending'
  | 'status_empty_approved'
  | 'status_empty_paused';

/** The empty state shown instead of the list; null if there are companies. */
export function resolveWorkbenchEmptySurface({
  visibleCount,
  isPlanning,
  prospectTotal,
  ...pool
}: Pool & {
  visibleCount: number;
  isPlanning: boolean;
  /** All of the user's companies, whether in a pool or not. */
  prospectTotal: number;
}): WorkbenchEmptySurface | null {
  if (visibleCount > 0) return null;
  if (pool.hasNonStatusFilters) return 'filtered_empty';
  if (isPlanning) return 'planning';
  if (pool.poolAllCount > 0 && pool.selectedStatuses.length === 1) {
    const [status] = pool.selectedStatuses;
    if (status === 'pending_approval')
      return shouldShowZeroPendingBanner(pool) ? 'pending_done_banner' : 'status_empty_pending';
    if (status === 'in_progress') return 'status_empty_approved';
    if (status === 'paused') return 'status_empty_paused';
  }
  if (pool.poolAllCount > 0 && pool.selectedStatuses.length) return 'filtered_empty';
  return prospectTotal > 0 ? 'empty_with_prospects' : 'empty_no_prospects';
}
