import { reasonOf } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { removeProspectSeaGroupMembers } from '../../data/calls/sea-groups';
import type { ProspectCompany } from '../../data/company';
import { triggerProspectGroupCountsChanged } from '../../rules/group-counts';
import { byGroup } from './selection-rules';

/** Takes companies out of their groups, one group after the other. Gives those that have left, and whether all went well. */
export async function leaveGroups(
  companies: readonly ProspectCompany[],
): Promise<{ left: number[]; isDone: boolean }> {
  const groups = byGroup(companies);
  if (!groups.size) {
    showGlobalToast('选中的潜客均未加入公海');
    return { left: [], isDone: false };
  }
  const left: number[] = [];
  let failure: FailedResult | undefined;
  for (const [group, ids] of groups) {
    const answer = await removeProspectSeaGroupMembers(group, ids);
    if (answer.error === undefined) left.push(...ids);
    else failure = answer;
  }
  if (left.length) triggerProspectGroupCountsChanged();
  const fallback = '退出公海失败';
  if (!failure) showGlobalToast(`已退出公海：${left.length} 家`, 'success');
  else if (!left.length) showGlobalErrorNotice(failure, { fallback });
  else showGlobalToast(`已退出公海 ${left.length} 家，其余未退出：${reasonOf(failure, fallback)}`, 'error');
  return { left, isDone: !failure };
}
