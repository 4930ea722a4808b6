import type { AgentPromptSlots } from '@/agents/model/record';
import { readMessages } from '../chat/message-store';
import { runningTurn } from '../chat/answer/turns';
import { chats } from '../chat/seed';
import type { World } from '../core/world';
import type { ProspectCompany } from '../prospects/records';
import { companiesOf } from '../prospects/seed';
import type { AgentRecord } from './records';
import { agents } from './seed';

export const chatOfAgent = (world: World, agent: AgentRecord) =>
  world.get(chats).find(({ id }) => id === agent.schedule_chat_id);

/** What a search in an agent's chat goes by: the words said there, then the agent's own settings. */
export function searchIn(world: World, chatId: number, text: string): { text: string; count?: number } {
  const agent = world
    .get(agents)
    .find(({ agent_type, schedule_chat_id }) => agent_type === 'acquisition' && schedule_chat_id === chatId);
  if (!agent) return { text };
  const { icp, run } = agent.prompt_slots as AgentPromptSlots;
  const count = Number(/找 (\d+) 家/.exec(text)?.[1]) || run?.target_lead_count;
  return {
    text: [text, icp?.countries, icp?.purchased_products].filter(Boolean).join(' '),
    ...(count ? { count } : {}),
  };
}

/** The lists that an agent has made in its chat, oldest first. Each run adds one. */
function listsOf(world: World, agent: AgentRecord): number[] {
  const chat = chatOfAgent(world, agent);
  const actions = chat ? readMessages(world, chat).flatMap((message) => message.actions ?? []) : [];
  const found = actions
    .filter((text) => text.includes('"chat_card"'))
    .map((text) => (JSON.parse(text) as { card?: { id?: number } }).card?.id);
  return [...new Set(found)].filter((id) => id !== undefined);
}

/** What an agent has found: in its latest run, in those before, or in all. */
export function foundBy(world: World, agent: AgentRecord, bucket = 'all'): ProspectCompany[] {
  const lists = listsOf(world, agent);
  const wanted = bucket === 'current' ? lists.slice(-1) : bucket === 'past' ? lists.slice(0, -1) : lists;
  return companiesOf(world, agent.user_id).filter(
    (company) => !company.deleted_at && company.chat_card_ids.some((id) => wanted.includes(id)),
  );
}

export function runOf(world: World, agent: AgentRecord) {
  const chat = chatOfAgent(world, agent);
  const all = foundBy(world, agent);
  const latest = foundBy(world, agent, 'current');
  const run = (agent.prompt_slots['run'] ?? {}) as { target_lead_count?: number };
  return {
    chat,
    all,
    latest,
    isRunning: Boolean(chat && runningTurn(world, chat.id)),
    latestAt: latest.length ? (chat?.last_message_created_at ?? null) : null,
    target: run.target_lead_count ?? 20,
  };
}
