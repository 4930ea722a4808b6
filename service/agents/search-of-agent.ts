import type { AgentPromptSlots } from '@/agents/model/record';
import { searchForAgent } from '../chat/scripts/search-for-agent';
import type { AnswerScript } from '../chat/scripts/script';
import type { World } from '../core/world';
import { affordablePoints } from '../credit/ledger';
import { sizesIn } from '../prospects/company-sizes';
import { findMarkets, MARKETS } from '../prospects/markets';
import { findGoodsIn } from '../trade/find-goods';
import { goodsByName } from '../trade/goods';
import { tradeOf } from '../trade/trade';
import type { AgentRecord } from './records';

const DEFAULT_COUNT = 5;

/** The number of companies that a run shall find; null for the default. */
export const targetOf = ({ prompt_slots }: AgentRecord, text: string): number | null =>
  Number(/(\d+) ?家/.exec(text)?.[1]) || ((prompt_slots as AgentPromptSlots).run?.target_lead_count ?? null);

export const findsContactsOf = ({ prompt_slots }: AgentRecord): boolean =>
  (prompt_slots as AgentPromptSlots).contact_policy?.enabled !== false;

/** The search that an agent's settings describe. What they leave open is taken from the text. */
export function searchOfAgent(
  world: World,
  agent: AgentRecord,
  text: string,
  hasContacts = findsContactsOf(agent),
): AnswerScript {
  const { icp, seller } = agent.prompt_slots as AgentPromptSlots;
  const trade = tradeOf(world, agent.user_id);
  const requestedMarkets = findMarkets(icp?.countries || text);
  const goods = icp?.purchased_products || seller?.main_products;
  return searchForAgent({
    markets: requestedMarkets.length ? requestedMarkets : [trade.markets[0] ?? MARKETS[0]!],
    product: goods ? goodsByName(goods) : (findGoodsIn(text) ?? trade.goods[0]),
    sizes: icp?.headcount_ranges?.length ? icp.headcount_ranges : sizesIn(text),
    count: targetOf(agent, text) ?? DEFAULT_COUNT,
    hasContacts,
    points: affordablePoints(world, agent.user_id),
  });
}
