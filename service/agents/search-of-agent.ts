import type { AgentPromptSlots } from '@/agents/model/record';
import type { Search } from '../chat/work/find-buyers';
import { findMarkets } from '../prospects/markets';
import { newGoods } from '../trade/goods';
import type { AgentRecord } from './records';

/** What an agent's settings say about its search. */
export interface AgentSearch extends Partial<Search> {
  /** Found companies come with their contacts. */
  hasContacts: boolean;
  /** The contacts have e-mail addresses, which costs more. */
  hasEmails: boolean;
}

export function searchOfAgent({ prompt_slots }: AgentRecord, findsContacts?: boolean): AgentSearch {
  const { icp, seller, run, contact_policy } = prompt_slots as AgentPromptSlots;
  const markets = findMarkets(icp?.countries ?? '');
  const goods = icp?.purchased_products || seller?.main_products;
  const hasContacts = findsContacts ?? contact_policy?.enabled !== false;
  const channels = contact_policy?.accepted_channels ?? [];
  return {
    hasContacts,
    hasEmails: hasContacts && (!channels.length || channels.includes('email')),
    ...(markets.length ? { markets } : {}),
    ...(goods ? { goods: newGoods(goods) } : {}),
    ...(icp?.company_types?.length ? { kind: icp.company_types.join('、') } : {}),
    ...(icp?.headcount_ranges?.length ? { sizes: icp.headcount_ranges } : {}),
    ...(run?.target_lead_count ? { count: run.target_lead_count } : {}),
  };
}
