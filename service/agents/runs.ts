import { chats } from '../chat/seed';
import type { ChatRecord } from '../chat/records';
import type { World } from '../core';
import type { ProspectCompany } from '../prospects/records';
import { companiesOf } from '../prospects/seed';
import type { AgentRecord } from './records';
import { agentRuns, type AgentRun } from './run-records';
import { agents } from './seed';

export const chatOfAgent = (world: World, agent: AgentRecord): ChatRecord | undefined =>
  world.byId(chats, agent.schedule_chat_id);

/** Finds the agent whose runs appear in this chat. */
export const agentOfChat = (world: World, { id }: ChatRecord): AgentRecord | undefined =>
  world
    .get(agents)
    .find(({ agent_type, schedule_chat_id }) => agent_type === 'acquisition' && schedule_chat_id === id);

/** Latest first. */
export const runsOf = (world: World, agent: AgentRecord): AgentRun[] =>
  world
    .get(agentRuns)
    .filter(({ agent_id }) => agent_id === agent.id)
    .toReversed();

/** The companies found by these runs, latest first, without those that the user deleted. */
export function companiesOfRuns(world: World, user_id: string, runs: readonly AgentRun[]): ProspectCompany[] {
  const positions = new Map(
    runs.flatMap(({ companies }) => companies.toReversed()).map((id, index) => [id, index]),
  );
  return companiesOf(world, user_id)
    .filter(({ id, deleted_at }) => !deleted_at && positions.has(id))
    .toSorted((a, b) => (positions.get(a.id) ?? 0) - (positions.get(b.id) ?? 0));
}

/** The companies that an agent has found: in its latest run, in earlier runs, or in all. */
export function companiesOfAgent(world: World, agent: AgentRecord, bucket = 'all'): ProspectCompany[] {
  const runs = runsOf(world, agent);
  const selected = bucket === 'current' ? runs.slice(0, 1) : bucket === 'past' ? runs.slice(1) : runs;
  return companiesOfRuns(world, agent.user_id, selected);
}
