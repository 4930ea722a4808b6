import { reasonOf } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import type { ProspectCompany } from '../../data/company';
import { leaveGroup } from '../../grouping/leave-group';
import { triggerProspectGroupCountsChanged } from '../../rules/group-counts';
import { groupBySeaGroup } from './selection-rules';

interface LeaveResult {
  /** The new groups by company id: none, or the group to which another device moved the company. */
  groups: ReadonlyMap<number, ProspectCompany['sea_groups']>;
  /** All companies left their groups. */
  isDone: boolean;
}

/** Removes companies from their groups, one group at a time. */
export async function leaveGroups(companies: readonly ProspectCompany[]): Promise<LeaveResult> {
  const idsByGroup = groupBySeaGroup(companies);
  if (!idsByGroup.size) {
    showGlobalToast('选中的潜客均未加入公海');
    return { groups: new Map(), isDone: false };
  }
  const removedIds: number[] = [];
  const moved: ProspectCompany[] = [];
  let failure: FailedResult | undefined;
  for (const [group, ids] of idsByGroup) {
    const response = await leaveGroup(group, ids);
    if (response.error === undefined) {
      removedIds.push(...response.data.removedIds);
      moved.push(...response.data.movedElsewhere);
    } else failure = response;
  }
  triggerProspectGroupCountsChanged();
  const fallback = '退出公海失败';
  if (!failure && moved.length)
    showGlobalToast(
      `已退出公海 ${removedIds.length} 家，${moved.length} 家已在别处移至其他分组，没有退出`,
      'warning',
    );
  else if (!failure) showGlobalToast(`已退出公海：${removedIds.length} 家`, 'success');
  else if (!removedIds.length) showGlobalErrorNotice(failure, { fallback });
  else
    showGlobalToast(
      `已退出公海 ${removedIds.length} 家，其余未退出：${reasonOf(failure, fallback)}`,
      'error',
    );
  const groups = new Map<number, ProspectCompany['sea_groups']>(removedIds.map((id) => [id, []]));
  for (const { id, sea_groups } of moved) groups.set(id, sea_groups);
  return { groups, isDone: !failure && !moved.length };
}
