import { normalizeForSearch } from '@/platform/normalize-for-search';
import { accounts, mayManage } from '../account/seed';
import { findOr404, pagedData, type Call } from '../core';
import type { ProspectCompany } from './records';
import { searchText } from './search';
import { companiesOf } from './seed';
import { toListedCompany } from './response-bodies';

const MAX_PAGE_SIZE = 200;

/** The caller's companies; administrators also see those of all members, except their recycle bins. */
export function visibleCompanies({ world, me, query }: Call): ProspectCompany[] {
  const member = query.get('specific_user_id');
  return world
    .get(accounts)
    .filter(({ user_id }) => (!member || user_id === member) && mayManage(world, me, user_id))
    .flatMap(({ user_id }) => companiesOf(world, user_id))
    .filter((company) => company.user_id === me || !company.deleted_at);
}

function matchingCompanies(call: Call): ProspectCompany[] {
  const [card, group, agent] = ['chat_card_id', 'sea_group_id', 'outreach_agent_id'].map((name) =>
    call.number(name, 0),
  );
  const ids = new Set(call.list('company_basic_ids').map(Number));
  const query = normalizeForSearch(call.query.get('q'));
  const lifecycle = call.query.get('lifecycle') || 'active';
  return visibleCompanies(call).filter(
    (company) =>
      (!card || company.chat_card_ids.includes(card)) &&
      (!group || company.sea_group_id === group) &&
      (!agent || company.outreach_agent_id === agent) &&
      (!ids.size || ids.has(company.id)) &&
      (lifecycle === 'all' || (company.deleted_at !== null) === (lifecycle === 'trash')) &&
      (!query || searchText(call.world, company).includes(query)),
  );
}

/** Sorts by id as well, so that equal times do not make pages overlap. */
function newestFirst(a: ProspectCompany, b: ProspectCompany): number {
  const [first, second] = [a.created_at ?? '', b.created_at ?? ''];
  return first === second ? b.id - a.id : first < second ? 1 : -1;
}

/** The company with the id in the path. */
export const companyOf = (call: Call): ProspectCompany =>
  findOr404(visibleCompanies(call), call.params['id'], '这条潜客不存在，可能已被删除，刷新后再试');

export function listPage(call: Call) {
  const sorted = matchingCompanies(call).toSorted(newestFirst);
  const isReversed = call.query.get('sort_order') === 'asc';
  const page = pagedData(call, isReversed ? sorted.toReversed() : sorted, 20, MAX_PAGE_SIZE);
  const card = call.number('chat_card_id', 0);
  return { ...page, data: page.data.map((company) => toListedCompany(call.world, company, card)) };
}
