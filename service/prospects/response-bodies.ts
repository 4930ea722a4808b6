import { agents } from '../agents/seed';
import type { World } from '../core';
import { tradeOf } from '../trade/trade';
import { chatLinksOf } from './chat-links';
import { inventCustoms } from './invent';
import { goodsOf } from '../trade/goods';
import { marketOfCountry } from './markets';
import type { ProspectCompany } from './records';
import { prospectTags, seaGroups } from './seed';

/**
 * A company as shown in lists. The client merges responses into its stored record, so the state must be
 * complete (null or [] for "none"), while fields that only the details contain must be missing.
 */
export function toListedCompany(world: World, company: ProspectCompany, card?: number) {
  const {
    tag_ids,
    sea_group_id,
    outreach_agent_id,
    earlier_round_card_ids,
    description: _details,
    ...facts
  } = company;
  const agent = world.byId(agents, outreach_agent_id);
  return {
    ...facts,
    tags: world.get(prospectTags).filter(({ id, is_deleted }) => !is_deleted && tag_ids.includes(id)),
    sea_groups: world
      .get(seaGroups)
      .filter(({ id }) => id === sea_group_id)
      .map(({ user_id: _owner, ...group }) => group),
    outreach_agent: agent ? { id: agent.id, name: agent.name } : null,
    is_deleted: company.deleted_at !== null,
    // Only for requests about one list; otherwise the client would move the company within the list on the
    // screen.
    ...(card ? { is_latest_acquisition_round: !earlier_round_card_ids.includes(card) } : {}),
  };
}

/** Customs records that match the summary `trade_presence`, all within one year. */
function customsOf(world: World, company: ProspectCompany) {
  const count = company.trade_presence[0]?.total ?? 0;
  if (!count) return [];
  return inventCustoms({
    company,
    market: marketOfCountry(company.country_code),
    goods: goodsOf(company) ?? tradeOf(world, company.user_id).goods[0],
    count,
    time: company.created_at ?? company.updated_at,
    every: Math.min(11, 340 / count),
  });
}

export const detailedCompany = (world: World, company: ProspectCompany) => ({
  ...toListedCompany(world, company),
  description: company.description,
  trade_record: customsOf(world, company),
  chats: chatLinksOf(world, company),
});

/** The public view of a company, without its owner's tags, groups and outreach. */
export const toSharedCompany = (world: World, company: ProspectCompany) => ({
  ...toListedCompany(world, company),
  tags: [],
  sea_groups: [],
  outreach_agent: null,
  outreach_return: null,
  description: company.description,
  trade_record: customsOf(world, company),
});
