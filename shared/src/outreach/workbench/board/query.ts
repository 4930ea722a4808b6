import type { Query } from '@/core/http';
import type { WorkbenchQuery } from '../../calls/workbench';
import {
  buildOutreachPoolFilterQuery,
  countOutreachAdvancedFilterDimensions,
  EMPTY_OUTREACH_POOL_FILTER,
  type OutreachPoolFilter,
} from '../model/pool-filter';

export const WORKBENCH_PAGE_SIZE = 20;
export const pageCountOf = (count: number): number => Math.max(1, Math.ceil(count / WORKBENCH_PAGE_SIZE));

/** The board's query. Compared by identity: a response counts only while its query object is the current one. */
export interface BoardQuery {
  /** Null: all assistants. */
  agentId: number | null;
  /** Page of the selected assistant's companies. With all assistants shown, each has its own page. */
  page: number;
  search: string;
  filter: OutreachPoolFilter;
}

export const initialQuery = (
  agentId: number | null,
  initialFilter: Partial<OutreachPoolFilter> | null | undefined,
): BoardQuery => {
  const filter = { ...EMPTY_OUTREACH_POOL_FILTER, ...initialFilter };
  // The name goes only into the search box, so that clearing the box shows everything again.
  const search = filter.companyNameKeyword.trim();
  return { agentId, page: 1, search, filter: { ...filter, companyNameKeyword: '' } };
};

/** Whether anything except the status restricts the list. Assistants without matches are then hidden. */
export const hasSearchOrFilters = ({ search, filter }: BoardQuery): boolean =>
  search !== '' || countOutreachAdvancedFilterDimensions(filter) > 0;

/** The arguments of `getOutreachWorkbench`. Unless the filter has a company name, the search is sent as one too. */
export function listRequest(query: BoardQuery, more: WorkbenchQuery = {}): [WorkbenchQuery, Query] {
  const { agentId, page, search, filter } = query;
  const companyNameKeyword = filter.companyNameKeyword.trim() || search;
  const scope =
    agentId === null ? { page: 1, perAgentLimit: WORKBENCH_PAGE_SIZE } : { agentIds: [agentId], page };
  return [
    { ...scope, pageSize: WORKBENCH_PAGE_SIZE, search, ...more },
    buildOutreachPoolFilterQuery({ ...filter, companyNameKeyword }),
  ];
}
/** Requests one page of one assistant's companies while all assistants are shown. */
export const groupRequest = (query: BoardQuery, agentId: number, page: number) =>
  listRequest({ ...query, agentId, page });
