import { numberOrZero } from '@/platform/read-value';
import type { OutreachWorkbenchAgent } from '../../model/workbench';

/** Statuses with a tab of their own. The tab "全部" lists companies in any status, but counts only these. */
const WORKBENCH_VISIBLE_STATUSES = ['pending_approval', 'in_progress', 'paused'] as const;
type StatusCounts = Partial<Record<string, number>> | null | undefined;

export const resolveWorkbenchStatusTabCount = (counts: StatusCounts, status: string | null): number =>
  (status ? [status] : WORKBENCH_VISIBLE_STATUSES).reduce((sum, key) => sum + (counts?.[key] ?? 0), 0);
export const resolveWorkbenchPoolTotal = (counts: StatusCounts): number =>
  Object.values(counts ?? {}).reduce<number>((sum, value) => sum + (value ?? 0), 0);
export const resolveWorkbenchActionableCount = (agents: readonly OutreachWorkbenchAgent[]): number =>
  agents.reduce((sum, { pending_approval }) => sum + numberOrZero(pending_approval), 0);

/** "busy" while all companies are being selected, "idle" if none is selected. */
type SelectAllState = 'busy' | 'idle' | 'all' | 'partial';
interface Selected {
  selectedCount: number;
  totalSelectableCount: number;
}
export function resolveWorkbenchSelectAllState({
  busy,
  selectedCount,
  totalSelectableCount,
}: Selected & { busy: boolean }): SelectAllState {
  if (busy) return 'busy';
  if (totalSelectableCount <= 0 || selectedCount <= 0) return 'idle';
  return selectedCount >= totalSelectableCount ? 'all' : 'partial';
}
export const resolveWorkbenchSelectAllTriggerLabel = (busy: boolean): string => (busy ? '全选中...' : '全选');
export function resolveWorkbenchSelectionSummary({ selectedCount, totalSelectableCount }: Selected): string {
  if (selectedCount <= 0) return '';
  return `已选 ${selectedCount}${totalSelectableCount > 0 ? `/${totalSelectableCount}` : ''}`;
}
