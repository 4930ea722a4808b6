import { withoutText } from '../../approval/step-changes';
import type { OutreachPoolMember } from '../../model/member';
import { memberSelectionKey } from '../model/member-key';
import { isPoolCardSelectionDisabled } from '../model/pool-status';
import type { BoardData } from './board-data';
import { arrangeGroups, visibleMembers, type GroupPages } from './groups';
import { WORKBENCH_PAGE_SIZE, type BoardQuery } from './query';

export type Selection = ReadonlyMap<string, OutreachPoolMember>;
export const EMPTY_SELECTION: Selection = new Map();

/** Whether the user may only look at an assistant's companies. */
type IsReadOnly = (agentId: number) => boolean;

export const isSelectable = (member: OutreachPoolMember, isReadOnly: IsReadOnly): boolean =>
  !isReadOnly(member.agent_id ?? 0) && !isPoolCardSelectionDisabled(member);

/** Selected companies, except those that can no longer be selected, for example while they are being replanned. */
export const effectiveSelection = (selected: Selection, isReadOnly: IsReadOnly): OutreachPoolMember[] =>
  [...selected.values()].filter((member) => isSelectable(member, isReadOnly));

export function toggleMember(selected: Selection, member: OutreachPoolMember): Selection {
  const next = new Map(selected);
  const key = memberSelectionKey(member);
  if (!next.delete(key)) next.set(key, member);
  return next;
}
export const withMembers = (selected: Selection, members: readonly OutreachPoolMember[]): Selection =>
  new Map([...selected, ...members.map((member) => [memberSelectionKey(member), member] as const)]);
export function withoutKeys(selected: Selection, keys: readonly string[]): Selection {
  if (!keys.some((key) => selected.has(key))) return selected;
  return new Map([...selected].filter(([key]) => !keys.includes(key)));
}

interface BoardView {
  data: BoardData;
  query: BoardQuery;
  pages: GroupPages;
}
/** The visible companies of one assistant, and how many match the query in total. */
function visibleOf({ data, query, pages }: BoardView, agentId: number) {
  if (query.agentId !== null) return { members: data.members, count: data.total };
  const group = arrangeGroups(data, query, pages, null).find(({ agent }) => agent.agent_id === agentId);
  return group ?? { members: [], count: 0 };
}
/**
 * Returns a function that updates one assistant's selected companies after a load. It returns the new record of a visible
 * company, the known one if the company is on another page, and null if it no longer matches the query.
 */
function createRefresh(agentId: number, now: BoardView, before: BoardView | null) {
  const list = visibleOf(now, agentId);
  const visible = new Map(list.members.map((member) => [memberSelectionKey(member), member]));
  const hasOtherPages = list.count > list.members.length;

  const previous = before ? visibleOf(before, agentId) : { members: [], count: 0 };
  const wereVisible = new Set(previous.members.map(memberSelectionKey));
  // A search clears the selection, but until its results arrive the user can still tick companies of the previous list.
  const isOtherSearch = before?.query.search !== now.query.search;

  return (key: string, member: OutreachPoolMember): OutreachPoolMember | null => {
    const current = visible.get(key);
    if (current) return current;
    // A company that was visible has left the list if that got shorter; else it has moved to another page.
    const hasLeft = wereVisible.has(key) && (list.count < previous.count || isOtherSearch);
    return hasOtherPages && !hasLeft ? member : null;
  };
}
/**
 * Updates the selection after a load: visible companies get their new records, those on other pages stay selected.
 * Companies that no longer match the query are deselected, since the next batch would include companies that the user
 * cannot see. `before` is the same view before the load.
 */
export function refreshSelection(selected: Selection, now: BoardView, before: BoardView | null): Selection {
  if (!selected.size) return selected;
  const agentIds = new Set([...selected.values()].map(({ agent_id = 0 }) => agent_id));
  const refreshByAgent = new Map([...agentIds].map((id) => [id, createRefresh(id, now, before)]));
  return new Map(
    [...selected].flatMap(([key, member]) => {
      const current = refreshByAgent.get(member.agent_id ?? 0)!(key, member);
      return current ? [[key, current]] : [];
    }),
  );
}

function isAllVisible({ data, query, pages }: BoardView): boolean {
  // A company being edited stays in the list, which can then be longer than a page.
  if (query.agentId !== null) return data.total <= Math.min(WORKBENCH_PAGE_SIZE, data.members.length);
  return arrangeGroups(data, query, pages, null).every(({ count, members }) => count <= members.length);
}
/** What "select all" would select. */
export function findSelectable(view: BoardView, selectableTotalCorrection: number, isReadOnly: IsReadOnly) {
  const { data, query, pages } = view;
  const visible = visibleMembers(data, query, pages).filter((member) => isSelectable(member, isReadOnly));
  /** Selecting them needs no request. */
  const areAllVisible = isAllVisible(view);
  return {
    visible,
    areAllVisible,
    total: areAllVisible ? visible.length : data.selectableTotal + selectableTotalCorrection,
  };
}

/** Drops the mail texts, which take megabytes for 200 plans and are not needed in the selection. */
export function withoutTexts(member: OutreachPoolMember): OutreachPoolMember {
  const { plan } = member;
  if (!plan) return member;
  return {
    ...member,
    plan: {
      ...plan,
      ...(plan.steps ? { steps: plan.steps.map(withoutText) } : {}),
      ...(plan.all_steps ? { all_steps: plan.all_steps.map(withoutText) } : {}),
    },
  };
}
