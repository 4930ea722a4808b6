import type { OutreachPoolMember } from '../../model/member';
import { memberSelectionKey } from '../model/member-key';
import { isPoolBatchActiveStatus, isPoolCardSelectionDisabled } from '../model/pool-status';
import type { BoardData } from './answer';
import { shownMembers, type GroupPages, type ShownGroup } from './groups';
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
/** Whoever stands on the board has a newer record; whoever does not stays chosen as last seen. */
export function renewed(
  selected: Selection,
  data: BoardData,
  query: BoardQuery,
  pages: GroupPages,
): Selection {
  if (!selected.size) return selected;
  const shown = new Map(
    shownMembers(data, query, pages).map((member) => [memberSelectionKey(member, query.agentId), member]),
  );
  return new Map([...selected].map(([key, member]) => [key, shown.get(key) ?? member]));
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
  const strip = (steps: typeof plan.steps) =>
    steps?.map(({ full_text: _, preview_text: __, ...step }) => step);
  return {
    ...member,
    plan: {
      ...plan,
      ...(plan.steps ? { steps: strip(plan.steps) ?? [] } : {}),
      ...(plan.all_steps ? { all_steps: strip(plan.all_steps) ?? [] } : {}),
    },
  };
}
