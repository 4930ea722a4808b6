import { checkCanPay } from '../chat/answer/check-can-pay';
import { startAnswer, type QuestionOptions } from '../chat/answer/start';
import type { ChatRecord, Turn } from '../chat/records';
import { countIn, findBuyers } from '../chat/work/find-buyers';
import type { World } from '../core';
import type { AgentRecord } from './records';
import { POINTS_PER_COMPANY } from './prices';
import { agentRuns, newRun } from './run-records';
import { searchOfAgent } from './search-of-agent';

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
  { findsContacts, ...sent }: RunOptions = {},
): Turn {
  const agentSearch = searchOfAgent(agent, findsContacts);
  const price = POINTS_PER_COMPANY[agentSearch.hasEmails ? 'withContacts' : 'withoutContacts'];
  checkCanPay(world, agent.user_id, price);
  const search: typeof findBuyers = (reply, input) => findBuyers(reply, { ...input, agentSearch });
  const turn = startAnswer(world, chat, text, search, sent);
  recordRun(world, agent, turn, text);
  return turn;
}

/** Counts an answer as a run of the agent. */
export function recordRun(world: World, agent: AgentRecord, { chat_id, mid }: Turn, text: string): void {
  world.get(agentRuns).push({
    ...newRun(world.nextId('agent-run'), agent, chat_id, world.time()),
    message_id: mid,
    target: countIn(text) ?? searchOfAgent(agent).count ?? null,
  });
}
