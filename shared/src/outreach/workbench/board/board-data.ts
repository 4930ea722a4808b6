import { replaceEqualDeep } from '@tanstack/query-core';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachWorkbenchAgent, OutreachWorkbenchPage } from '../../model/workbench';
import { memberSelectionKey } from '../model/member-key';

export interface BoardData {
  agents: readonly OutreachWorkbenchAgent[];
  members: readonly OutreachPoolMember[];
  total: number;
  statusCounts: Partial<Record<string, number>>;
  selectableTotal: number;
  /** All of the user's companies, whether in a pool or not. */
  prospectTotal: number;
  /** Approved mails that are on hold until the user has enough points. */
  heldSteps: number;
  pointsBalance: number | null;
  /** The companies of the chosen assistant or filter could not be loaded. */
  areCompaniesMissing?: true;
}

/** Removes the companies of the previous assistant or filter when those of the new one cannot be loaded. */
export const withoutCompanies = (data: BoardData): BoardData => ({
  ...data,
  members: [],
  total: 0,
  statusCounts: {},
  selectableTotal: 0,
  areCompaniesMissing: true,
});

/** Reuses the records of unchanged companies, so that their cards do not re-render. */
export function reuseRecords(
  items: readonly OutreachPoolMember[],
  before: readonly OutreachPoolMember[],
): readonly OutreachPoolMember[] {
  const previous = new Map(before.map((member) => [memberSelectionKey(member), member]));
  const members = items.map((member) => replaceEqualDeep(previous.get(memberSelectionKey(member)), member));
  const isSame =
    members.length === before.length && members.every((member, index) => member === before[index]);
  return isSame ? before : members;
}

/** Updates the selected assistant (`agentId`) and keeps the others, if the response lists only the selected one. */
function mergeAgents(
  next: readonly OutreachWorkbenchAgent[],
  before: readonly OutreachWorkbenchAgent[],
  agentId: number | null,
): readonly OutreachWorkbenchAgent[] {
  const listsAll = agentId === null || next.length > 1;
  if (listsAll || before.length < 2) return next;
  return before.map((agent) => next.find(({ agent_id }) => agent_id === agent.agent_id) ?? agent);
}

export function mergeBoardPage(
  page: OutreachWorkbenchPage,
  before: BoardData | null,
  agentId: number | null,
  /** All assistants, as last loaded. */
  allAgents: readonly OutreachWorkbenchAgent[],
): BoardData {
  const { total, status_counts: statusCounts = {} } = page;
  const agents = mergeAgents(page.agents, allAgents, agentId);
  return {
    agents: replaceEqualDeep(before?.agents, agents),
    members: reuseRecords(page.items, before?.members ?? []),
    total,
    statusCounts: replaceEqualDeep(before?.statusCounts, statusCounts),
    selectableTotal: page.selectable_total ?? Math.max(0, total - (statusCounts['pending_outreach'] ?? 0)),
    prospectTotal: page.prospect_total ?? 0,
    heldSteps: page.points_hold_steps ?? 0,
    pointsBalance: page.points_balance ?? null,
  };
}
