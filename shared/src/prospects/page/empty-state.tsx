import { EmptyNotice, LoadFailure } from '@/design/controls/loading';
import type { ProspectTag } from '../data/tag';
import { resolveProspectGroupEmptyText } from './group-empty-text';
import { isUnreadable } from '../filter/criteria';
import { hasDeletedCondition } from '../filter/deleted-conditions';
import type { CompanyCardListProps } from '../list/props';
import type { useGroups } from './use-groups';

type EmptyState = Pick<CompanyCardListProps, 'emptyText' | 'emptyContent'>;

/** Why a saved filter cannot match any company. */
function problemOf(
  tag: ProspectTag,
  tags: readonly ProspectTag[],
  groups: readonly { id: number }[],
): string | undefined {
  if (isUnreadable(tag.filter_criteria)) return '的筛选条件无法识别';
  return hasDeletedCondition(tag, tags, groups) ? '所用的标签或分组已删除' : undefined;
}

/** The notice for an empty list. It names the selected group or tag. */
export function emptyStateOf(
  groups: ReturnType<typeof useGroups>,
  tag: ProspectTag | undefined,
  tags: readonly ProspectTag[],
): EmptyState {
  const { seaGroups, pools, chosen, companies, isLoading, retry } = groups;
  // The overlay already shows that the group is loading.
  if (isLoading) return { emptyContent: <span /> };
  const groupText = resolveProspectGroupEmptyText({
    seaGroups,
    activeSeaGroupId: chosen?.kind === 'sea' ? chosen.id : null,
    outreachPools: pools,
    activeOutreachAgentId: chosen?.kind === 'pool' ? chosen.id : null,
  });
  if (groupText && retry)
    return { emptyContent: <LoadFailure fills text="分组潜客加载失败" onRetry={retry} /> };
  const problem = tag && problemOf(tag, tags, seaGroups);
  if (problem)
    return {
      emptyContent: <EmptyNotice text={`「${tag.name}」${problem}，请在「管理标签/分组」里修改或删除它。`} />,
    };
  const isTagEmpty = tag && (!chosen || companies?.length);
  return { emptyText: isTagEmpty ? `「${tag.name}」暂无潜客。` : groupText };
}
