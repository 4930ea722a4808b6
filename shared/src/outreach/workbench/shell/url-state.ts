import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { readPageQuery } from '@/routing/web-path';
import {
  OUTREACH_POOL_ADVICE_PARAM,
  OUTREACH_POOL_COMPANY_PARAM,
  readOutreachTabFromUrl,
} from '../../detail-url';
import type { OutreachPoolFilter } from '../model/pool-filter';
import {
  buildOutreachWorkbenchUrl,
  readOutreachAgentIdFromUrl,
  readOutreachFocusFromUrl,
  readOutreachWorkbenchTabFromUrl,
  readRecordsEntryFromUrl,
  type OutreachWorkbenchTab,
  type RecordsEntry,
} from '../../workbench-url';

/** The part of the workbench's state that is in the URL. */
export interface UrlState {
  tab: OutreachWorkbenchTab;
  /** Null: all assistants. */
  agentId: number | null;
  /** Initial filter of the board; undefined for the default one, null keeps the current one. */
  filter: Partial<OutreachPoolFilter> | null | undefined;
  records: RecordsEntry;
  /** The assistant whose settings open next to the workbench. */
  configOf: number | null;
}

const readList = (name: string): string[] =>
  (readPageQuery(name) ?? '')
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean);

function readFilter(): Partial<OutreachPoolFilter> | null {
  const [poolStatuses, adviceStates] = [readList('pool_status'), readList(OUTREACH_POOL_ADVICE_PARAM)];
  const companyNameKeyword = readPageQuery(OUTREACH_POOL_COMPANY_PARAM)?.trim() ?? '';
  if (!poolStatuses.length && !adviceStates.length && !companyNameKeyword) return null;
  return { poolStatuses, adviceStates, companyNameKeyword };
}

export function readUrlState(route: string): UrlState {
  const agentId = readOutreachAgentIdFromUrl() || null;
  const common = { agentId, filter: readFilter(), records: readRecordsEntryFromUrl() };
  if (route !== ROUTES.OUTREACH_DETAIL)
    return { ...common, tab: readOutreachWorkbenchTabFromUrl(), configOf: null };
  // Links to an assistant's detail page use other tab names; its settings and pool are shown in the workbench.
  const tab = readOutreachTabFromUrl();
  const opensConfig = tab === 'task_config' || readOutreachFocusFromUrl() === 'schedule';
  return {
    ...common,
    // A search from before would hide the customers that a message is about.
    filter: common.filter ?? (tab === 'prospect_pool' ? undefined : null),
    tab: tab === 'dashboard' || tab === 'email_records' ? tab : 'workbench',
    configOf: opensConfig ? agentId : null,
  };
}

/** The workbench URL for this state, which replaces links to a detail page. It does not contain the company's name. */
export const urlOf = ({ tab, agentId, filter, records }: UrlState): string =>
  buildOutreachWorkbenchUrl({
    tab,
    agentId,
    poolStatus: filter?.poolStatuses?.join(),
    adviceStates: filter?.adviceStates?.join(),
    companyBasicId: records.companyId ?? undefined,
    recordId: records.recordId ?? undefined,
    status: records.status,
    period: records.period,
    start: records.start,
    end: records.end,
    sequenceNo: records.sequenceNo ?? undefined,
    q: records.q,
  });
