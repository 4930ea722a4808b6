import { EmptyNotice, LoadFailure } from '@/design/controls/loading';
import type { ProspectTag } from '../data/tag';
import { isUnreadable } from '../filter/criteria';
import { requiresDeletedTagOrGroup } from '../filter/deleted-conditions';
import type { CompanyCardListProps } from '../list/props';
import type { GroupCompanies } from './use-group-companies';
import type { Groups } from './use-groups';

/** Why a saved filter cannot match any company. */
function problemOf(tag: ProspectTag, allTags: readonly ProspectTag[], groups: Groups): string | undefined {
  if (isUnreadable(tag.filter_criteria)) return '的筛选条件无法识别';
  return requiresDeletedTagOrGroup(tag, allTags, groups.seaGroups) ? '所用的标签或分组已删除' : undefined;
}

function resolveProspectGroupEmptyText({ chosen, seaGroups, pools }: Groups): string | undefined {
  if (!chosen) return undefined;
  const offered = chosen.kind === 'sea' ? seaGroups : pools;
  const name = offered.find(({ id }) => id === chosen.id)?.name.trim();
  const quotedName = name && `「${name}」`;
  return chosen.kind === 'sea'
    ? `${quotedName || '该分组'}暂无潜客，可在「全部潜客」里把公司加入该分组。`
    : `${quotedName || '该触达池'}暂无潜客。`;
}

interface ListSources {
  groups: Groups;
  chosenGroup: GroupCompanies;
  /** The selected one. */
  tag: ProspectTag | undefined;
  /** Also the system tags, which a colleague's saved filter can use. */
  allTags: readonly ProspectTag[];
  /** The tags and saved filters are the user's own. */
  canManage: boolean;
}

/** The notice for an empty list. It names the selected group or tag. */
export function emptyStateOf({
  groups,
  chosenGroup,
  tag,
  allTags,
  canManage,
}: ListSources): Pick<CompanyCardListProps, 'emptyText' | 'emptyContent'> {
  // The overlay already shows that the group is loading.
  if (chosenGroup.isLoading) return { emptyContent: <span /> };
  if (chosenGroup.retry)
    return { emptyContent: <LoadFailure fills text="分组潜客加载失败" onRetry={chosenGroup.retry} /> };
  const problem = tag && problemOf(tag, allTags, groups);
  if (problem) {
    const advice = canManage ? '，请在「管理标签/分组」里修改或删除它' : '';
    return { emptyContent: <EmptyNotice text={`「${tag.name}」${problem}${advice}。`} /> };
  }
  // In a group with companies, the tag leaves none of them.
  const isHiddenByTag = tag && (!groups.chosen || chosenGroup.companies?.length);
  return { emptyText: isHiddenByTag ? `「${tag.name}」暂无潜客。` : resolveProspectGroupEmptyText(groups) };
}
