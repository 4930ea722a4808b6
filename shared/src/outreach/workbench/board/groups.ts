import { keepOrder } from '@/platform/keep-order';
import type { OutreachPoolMember } from '../../model/member';
import { groupWorkbenchMembersByAgent, type WorkbenchGroup } from '../model/groups';
import { isPoolCardSelectionDisabled } from '../model/pool-status';
import type { BoardData } from './board-data';
import { hasSearchOrFilters, WORKBENCH_PAGE_SIZE, type BoardQuery } from './query';

/** A further page of one assistant's companies, shown instead of the first. */
export interface GroupPage {
  page: number;
  members: readonly OutreachPoolMember[];
}
export type GroupPages = Readonly<Partial<Record<number, GroupPage>>>;

export interface BoardGroup extends WorkbenchGroup {
  page: number;
  /** Number of companies on all pages. */
  count: number;
  hasPages: boolean;
  /** Contains a selectable company. Other groups are sorted last and, unless empty, collapsed. */
  isOpenable: boolean;
}

/** The companies on the board, including further pages that the user has opened. */
export function visibleMembers(
  { members }: BoardData,
  { agentId }: BoardQuery,
  pages: GroupPages,
): readonly OutreachPoolMember[] {
  const openPages = Object.values(pages).filter((page) => page !== undefined);
  if (agentId !== null || !openPages.length) return members;
  return [
    ...members.filter(({ agent_id = 0 }) => !pages[agent_id]),
    ...openPages.flatMap((page) => page.members),
  ];
}

const attentionRank = ({ agent, isOpenable }: BoardGroup): number =>
  isOpenable ? (agent.pending_approval > 0 ? 0 : 1) : 2;
/** Sorts groups with pending approvals first and those without selectable companies last. */
const sortWorkbenchGroupsForAttention = (groups: readonly BoardGroup[]): BoardGroup[] =>
  groups.toSorted((a, b) => attentionRank(a) - attentionRank(b));

export function arrangeGroups(
  data: BoardData,
  query: BoardQuery,
  pages: GroupPages,
  /** Order to preserve while the list is frozen. */
  frozenOrder: readonly number[] | null,
): BoardGroup[] {
  const groups = groupWorkbenchMembersByAgent({
    agents: data.agents,
    items: visibleMembers(data, query, pages),
    selectedAgentId: query.agentId,
    hideEmptyGroups: hasSearchOrFilters(query),
  }).map(({ agent, members }): BoardGroup => {
    const hasStatusFilter = query.filter.poolStatuses.length > 0;
    const showsAll = !hasStatusFilter && !hasSearchOrFilters(query);
    const count = showsAll ? agent.total : (agent.matched_total ?? members.length);
    return {
      agent,
      members,
      page: pages[agent.agent_id]?.page ?? 1,
      count,
      hasPages: count > WORKBENCH_PAGE_SIZE,
      isOpenable: members.some((member) => !isPoolCardSelectionDisabled(member)),
    };
  });
  return frozenOrder
    ? keepOrder(groups, ({ agent }) => agent.agent_id, frozenOrder)
    : sortWorkbenchGroupsForAttention(groups);
}
