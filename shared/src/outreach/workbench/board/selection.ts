import { withoutText } from '../../approval/plan-steps';
import type { OutreachPoolMember } from '../../model/member';
import { memberSelectionKey } from '../model/member-key';
import { isPoolBatchActiveStatus, isPoolCardSelectionDisabled } from '../model/pool-status';
import type { BoardData } from './answer';
import { arrangeGroups, type GroupPages, type ShownGroup } from './groups';
import { WORKBENCH_PAGE_SIZE, type BoardQuery } from './query';

export type Selection = ReadonlyMap<string, OutreachPoolMember>;
export const NOBODY: Selection = new Map();

/** What decides whether a company can be chosen now. */
export interface SelectionRules {
  agentId: number | null;
  isReadOnly: (agentId: number) => boolean;
  /** By company: how the batch that works on it stands. */
  batchStatuses: Readonly<Partial<Record<number, string>>>;
}

export function isSelectable(member: OutreachPoolMember, rules: SelectionRules): boolean {
  const agentId = member.agent_id ?? rules.agentId ?? 0;
  const isInBatch = isPoolBatchActiveStatus(rules.batchStatuses[member.company_basic_id]);
  return !(agentId > 0 && rules.isReadOnly(agentId)) && !isPoolCardSelectionDisabled(member, isInBatch);
}

/** Those that count: one that is being planned anew rests until that is done. */
export const effectiveSelection = (selected: Selection, rules: SelectionRules): OutreachPoolMember[] =>
  [...selected.values()].filter((member) => isSelectable(member, rules));

export function toggled(selected: Selection, member: OutreachPoolMember, agentId: number | null): Selection {
  const next = new Map(selected);
  const key = memberSelectionKey(member, agentId);
  if (!next.delete(key)) next.set(key, member);
  return next;
}
export function added(
  selected: Selection,
  members: readonly OutreachPoolMember[],
  agentId: number | null,
): Selection {
  return new Map([
    ...selected,
    ...members.map((member) => [memberSelectionKey(member, agentId), member] as const),
  ]);
}
export function without(selected: Selection, keys: readonly string[]): Selection {
  if (!keys.some((key) => selected.has(key))) return selected;
  return new Map([...selected].filter(([key]) => !keys.includes(key)));
}

/** What stands on the board. */
interface Shown {
  data: BoardData;
  query: BoardQuery;
  pages: GroupPages;
}
/** The companies of one assistant that stand on the board, and how many of its companies fit the query. */
function listOf({ data, query, pages }: Shown, agentId: number) {
  if (query.agentId !== null) return { members: data.members, count: data.total };
  const group = arrangeGroups(data, query, pages, null).find(({ agent }) => agent.agent_id === agentId);
  return group ?? { members: [], count: 0 };
}
/**
 * Whoever stands on the board has a newer record, and whoever is on another page stays chosen as last seen. Who fits the
 * query no longer, being approved on their card or elsewhere, is chosen no longer either: the next batch would take a
 * company that nobody sees. `before` is the same view as it stood until now.
 */
export function renewed(selected: Selection, now: Shown, before: Shown | null): Selection {
  if (!selected.size) return selected;
  const next = new Map(selected);
  const agentOf = (member: OutreachPoolMember) => member.agent_id ?? now.query.agentId ?? 0;
  for (const agentId of new Set([...selected.values()].map(agentOf))) {
    const [list, former] = [listOf(now, agentId), before && listOf(before, agentId)];
    const keyOf = (member: OutreachPoolMember) => memberSelectionKey(member, agentId);
    const latest = new Map(list.members.map((member) => [keyOf(member), member]));
    const isWhole = list.count <= list.members.length;
    /** Fewer fit than before: who stood here then and does not now is one of those. */
    const left = new Set(former && list.count < former.count ? former.members.map(keyOf) : []);
    for (const [key, member] of selected) {
      if (agentOf(member) !== agentId) continue;
      const found = latest.get(key);
      if (found) next.set(key, found);
      else if (isWhole || left.has(key)) next.delete(key);
    }
  }
  return next;
}

/** All that fit the query stand on the board: choosing them needs no request. */
export function isAllShown(data: BoardData, query: BoardQuery, groups: readonly ShownGroup[]): boolean {
  if (query.agentId === null) return groups.every(({ count, members }) => count <= members.length);
  return data.total <= Math.min(WORKBENCH_PAGE_SIZE, data.members.length);
}

/** Two hundred plans with their mails are megabytes: what is chosen needs the steps, not their texts. */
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
