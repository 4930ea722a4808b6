import { keepOrder } from '@/platform/keep-order';
import type { OutreachPoolMember } from '../../model/member';
import { groupWorkbenchMembersByAgent, type WorkbenchGroup } from '../model/groups';
import { isPoolCardSelectionDisabled } from '../model/pool-status';
import type { BoardData } from './answer';
import { isNarrowed, WORKBENCH_PAGE_SIZE, type BoardQuery } from './query';

/** A page of one assistant's companies, shown in place of its first ones. */
export interface GroupPage {
  page: number;
  members: readonly OutreachPoolMember[];
  /** How many there were in all when it was read. */
  total: number;
}
export type GroupPages = Readonly<Partial<Record<number, GroupPage>>>;

export interface ShownGroup extends WorkbenchGroup {
  page: number;
  /** On all pages. */
  count: number;
  hasPages: boolean;
  /** Something of it can be decided or chosen. A group without any comes last, folded. */
  isOpenable: boolean;
}

/** The companies on the board: of an assistant that is on a further page those of that page. */
export function shownMembers(
  { members }: BoardData,
  { agentId }: BoardQuery,
  pages: GroupPages,
): readonly OutreachPoolMember[] {
  const turned = Object.entries(pages);
  if (agentId !== null || !turned.length) return members;
  return [
    ...members.filter(({ agent_id = 0 }) => !pages[agent_id]),
    ...turned.flatMap(([id, page]) =>
      (page?.members ?? []).map((member) => (member.agent_id ? member : { ...member, agent_id: Number(id) })),
    ),
  ];
}

const attention = ({ agent, isOpenable }: ShownGroup): number =>
  isOpenable ? (agent.pending_approval > 0 ? 0 : 1) : 2;
/** Who waits for a decision comes first, who has nothing to choose last. */
const sortWorkbenchGroupsForAttention = (groups: readonly ShownGroup[]): ShownGroup[] =>
  groups.toSorted((a, b) => attention(a) - attention(b));

export function arrangeGroups(
  data: BoardData,
  query: BoardQuery,
  pages: GroupPages,
  /** The assistants as they stand on the screen, while nothing there may move. */
  held: readonly number[] | null,
): ShownGroup[] {
  const groups = groupWorkbenchMembersByAgent({
    agents: data.agents,
    items: shownMembers(data, query, pages),
    selectedAgentId: query.agentId,
    hideEmptyGroups: isNarrowed(query),
  }).map(({ agent, members }): ShownGroup => {
    const isFiltered = isNarrowed(query) || query.filter.poolStatuses.length > 0;
    const count = isFiltered ? (agent.matched_total ?? members.length) : agent.total;
    return {
      agent,
      members,
      page: pages[agent.agent_id]?.page ?? 1,
      count,
      hasPages: count > WORKBENCH_PAGE_SIZE,
      isOpenable: members.some((member) => !isPoolCardSelectionDisabled(member)),
    };
  });
  return held
    ? keepOrder(groups, ({ agent }) => agent.agent_id, held)
    : sortWorkbenchGroupsForAttention(groups);
}
