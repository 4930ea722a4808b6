import type { AgentPromptSlots } from '@/agents/model/record';
import { checkCanPay } from '../chat/answer/check-can-pay';
import { startAnswer, type QuestionOptions } from '../chat/answer/start';
import type { ChatRecord, Turn } from '../chat/records';
import { searchForAgent } from '../chat/scripts/search-for-agent';
import type { World } from '../core/world';
import { affordablePoints } from '../credit/ledger';
import { sizesIn } from '../prospects/company-sizes';
import { findMarkets, MARKETS } from '../prospects/markets';
import { findGoodsIn } from '../trade/find-goods';
import { goodsByName } from '../trade/goods';
import { tradeOf } from '../trade/trade';
import type { AgentRecord } from './records';
import { POINTS_PER_COMPANY } from './prices';
import { agentRuns } from './run-records';

const DEFAULT_COUNT = 5;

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
  const { icp, seller, run, contact_policy } = agent.prompt_slots as AgentPromptSlots;
  const hasContacts = findsContacts ?? contact_policy?.enabled !== false;
  checkCanPay(world, agent.user_id, hasContacts ? POINTS_PER_COMPANY.withContacts : POINTS_PER_COMPANY.alone);
  const target = Number(/找 (\d+) 家/.exec(text)?.[1]) || (run?.target_lead_count ?? null);
  const trade = tradeOf(world, agent.user_id);
  const requestedMarkets = findMarkets(icp?.countries || text);
  const markets = requestedMarkets.length ? requestedMarkets : [trade.markets[0] ?? MARKETS[0]!];
  const goods = icp?.purchased_products || seller?.main_products;
  const script = searchForAgent({
    markets,
    product: goods ? goodsByName(goods) : (findGoodsIn(text) ?? trade.goods[0]),
    sizes: icp?.headcount_ranges?.length ? icp.headcount_ranges : sizesIn(text),
    count: target ?? DEFAULT_COUNT,
    hasContacts,
    points: affordablePoints(world, agent.user_id),
  });
  const turn = startAnswer(world, chat, text, script, sent);
  world.get(agentRuns).push({
    id: world.nextId('agent-run'),
    agent_id: agent.id,
    user_id: agent.user_id,
    chat_id: chat.id,
    message_id: turn.mid,
    target,
    companies: [],
    is_charged: false,
    started_at: world.time(),
    finished_at: null,
  });
  return turn;
}
