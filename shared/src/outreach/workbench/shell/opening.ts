import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { readPageQuery } from '@/routing/web-path';
import { OUTREACH_POOL_ADVICE_PARAM, OUTREACH_POOL_COMPANY_PARAM } from '../../detail-url';
import type { OutreachPoolFilter } from '../model/pool-filter';
import {
  buildOutreachWorkbenchUrl,
  readOutreachAgentIdFromUrl,
  readOutreachFocusFromUrl,
  readOutreachTabFromUrl,
  readOutreachWorkbenchTabFromUrl,
  readRecordsEntryFromUrl,
  type OutreachWorkbenchTab,
  type RecordsEntry,
} from '../../workbench-url';

/** What the address asks the workbench to show. */
export interface Opening {
  tab: OutreachWorkbenchTab;
  /** Null: all assistants. */
  agentId: number | null;
  /** The board begins with it; null: as it stands. */
  filter: Partial<OutreachPoolFilter> | null;
  records: RecordsEntry;
  /** The settings of that assistant open beside it. */
  configOf: number | null;
}

const readWords = (name: string): string[] =>
  (readPageQuery(name) ?? '')
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean);

function readFilter(): Partial<OutreachPoolFilter> | null {
  const [poolStatuses, adviceStates] = [readWords('pool_status'), readWords(OUTREACH_POOL_ADVICE_PARAM)];
  const companyNameKeyword = readPageQuery(OUTREACH_POOL_COMPANY_PARAM)?.trim() ?? '';
  if (!poolStatuses.length && !adviceStates.length && !companyNameKeyword) return null;
  return { poolStatuses, adviceStates, companyNameKeyword };
}

export function readOpening(route: string): Opening {
  const agentId = readOutreachAgentIdFromUrl() || null;
  const opening = { agentId, filter: readFilter(), records: readRecordsEntryFromUrl() };
  if (route !== ROUTES.OUTREACH_DETAIL)
    return { ...opening, tab: readOutreachWorkbenchTabFromUrl(), configOf: null };
  // An assistant's own page has other tabs; its settings and its pool are the workbench.
  const tab = readOutreachTabFromUrl();
  const opensConfig = tab === 'task_config' || readOutreachFocusFromUrl() === 'schedule';
  return {
    ...opening,
    tab: tab === 'dashboard' || tab === 'email_records' ? tab : 'workbench',
    configOf: opensConfig ? agentId : null,
  };
}

/** The workbench's own address of what is shown: the page of an assistant leads to it. */
export const addressOf = ({ tab, agentId, filter, records }: Opening): string =>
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
