import { checkCanPay } from '../chat/answer/check-can-pay';
import { startAnswer, type QuestionOptions } from '../chat/answer/start';
import type { ChatRecord, Turn } from '../chat/records';
import type { World } from '../core/world';
import type { AgentRecord } from './records';
import { POINTS_PER_COMPANY } from './prices';
import { agentRuns } from './run-records';
import { findsContactsOf, searchOfAgent, targetOf } from './search-of-agent';

interface RunOptions extends QuestionOptions {
  /** Defaults to the agent's own setting. */
  findsContacts?: boolean;
}

/** Starts an agent's search in its chat. Refuses when the owner cannot pay for at least one company. */
export function startRun(
  world: World,
  agent: AgentRecord,
  chat: ChatRecord,
  text: string,
  { findsContacts = findsContactsOf(agent), ...sent }: RunOptions = {},
): Turn {
  checkCanPay(
    world,
    agent.user_id,
    findsContacts ? POINTS_PER_COMPANY.withContacts : POINTS_PER_COMPANY.alone,
  );
  const turn = startAnswer(world, chat, text, searchOfAgent(world, agent, text, findsContacts), sent);
  recordRun(world, agent, turn, text);
  return turn;
}

/** Counts an answer as a run of the agent. */
export function recordRun(world: World, agent: AgentRecord, { chat_id, mid }: Turn, text: string): void {
  world.get(agentRuns).push({
    id: world.nextId('agent-run'),
    agent_id: agent.id,
    user_id: agent.user_id,
    chat_id,
    message_id: mid,
    target: targetOf(agent, text),
    companies: [],
    is_charged: false,
    started_at: world.time(),
    finished_at: null,
  });
}
