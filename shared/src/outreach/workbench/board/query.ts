import type { Query } from '@/core/http';
import type { WorkbenchQuery } from '../../calls/workbench';
import {
  buildOutreachPoolFilterQuery,
  countOutreachAdvancedFilterDimensions,
  EMPTY_OUTREACH_POOL_FILTER,
  type OutreachPoolFilter,
} from '../model/pool-filter';

export const WORKBENCH_PAGE_SIZE = 20;
export const pagesOf = (count: number): number => Math.max(1, Math.ceil(count / WORKBENCH_PAGE_SIZE));

/** What the board asks for. Another record is another question: answers to the former one no longer count. */
export interface BoardQuery {
  /** Null: all assistants. */
  agentId: number | null;
  /** Of a single assistant; all of them together have no pages, but each its own. */
  page: number;
  search: string;
  filter: OutreachPoolFilter;
}

export const firstQuery = (
  agentId: number | null,
  initialFilter: Partial<OutreachPoolFilter> | null | undefined,
): BoardQuery => {
  const filter = { ...EMPTY_OUTREACH_POOL_FILTER, ...initialFilter };
  // The name stands in the search box, and nowhere else: emptying the box must show everything again.
  const search = filter.companyNameKeyword.trim();
  return { agentId, page: 1, search, filter: { ...filter, companyNameKeyword: '' } };
};

/** Something besides the state narrows the list: an assistant without a match says nothing then. */
export const isNarrowed = ({ search, filter }: BoardQuery): boolean =>
  search !== '' || countOutreachAdvancedFilterDimensions(filter) > 0;

export function listRequest(query: BoardQuery, more: WorkbenchQuery = {}): [WorkbenchQuery, Query] {
  const { agentId, page, search, filter } = query;
  const companyNameKeyword = search || filter.companyNameKeyword;
  const scope =
    agentId === null ? { page: 1, perAgentLimit: WORKBENCH_PAGE_SIZE } : { agentIds: [agentId], page };
  return [
    { ...scope, pageSize: WORKBENCH_PAGE_SIZE, search, ...more },
    buildOutreachPoolFilterQuery({ ...filter, companyNameKeyword }),
  ];
}
/** One page of one assistant's companies, while all are shown. */
export const groupRequest = (query: BoardQuery, agentId: number, page: number) =>
  listRequest({ ...query, agentId, page });
