import { chats } from '../chat/seed';
import type { ChatRecord } from '../chat/records';
import type { World } from '../core/world';
import type { ProspectCompany } from '../prospects/records';
import { companiesOf } from '../prospects/seed';
import type { AgentRecord } from './records';
import { agentRuns, type AgentRun } from './run-records';
import { agents } from './seed';

export const chatOfAgent = (world: World, agent: AgentRecord): ChatRecord | undefined =>
  world.get(chats).find(({ id }) => id === agent.schedule_chat_id);

/** The agent that runs in a chat. */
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

/** What runs have found, latest first; not what the user has thrown away. */
export function foundIn(world: World, user_id: string, runs: readonly AgentRun[]): ProspectCompany[] {
  const places = new Map(
    runs.flatMap(({ companies }) => companies.toReversed()).map((id, place) => [id, place]),
  );
  return companiesOf(world, user_id)
    .filter(({ id, deleted_at }) => !deleted_at && places.has(id))
    .toSorted((a, b) => (places.get(a.id) ?? 0) - (places.get(b.id) ?? 0));
}

/** What an agent has found: in its latest run, in those before, or in all. */
export function foundBy(world: World, agent: AgentRecord, bucket = 'all'): ProspectCompany[] {
  const runs = runsOf(world, agent);
  const wanted = bucket === 'current' ? runs.slice(0, 1) : bucket === 'past' ? runs.slice(1) : runs;
  return foundIn(world, agent.user_id, wanted);
}
