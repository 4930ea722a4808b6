import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { readPageQuery } from '@/routing/web-path';

/** The tab on which an assistant opens from a list or a message. */
export const OUTREACH_LIST_ENTRY_TAB = 'prospect_pool';

/** Query parameters that filter the customers of the pool. */
export const OUTREACH_POOL_ADVICE_PARAM = 'advice_states';
export const OUTREACH_POOL_COMPANY_PARAM = 'company_name';

const FIELDS = {
  tab: 'tab',
  focus: 'focus',
  companyBasicId: 'company_basic_id',
  recordId: 'record_id',
  status: 'status',
  period: 'period',
  start: 'start',
  end: 'end',
  sequenceNo: 'sequence_no',
  adviceStates: OUTREACH_POOL_ADVICE_PARAM,
  poolStatus: 'pool_status',
} as const;
type OutreachDetailOptions = Partial<Record<keyof typeof FIELDS, string | number>>;

/** The address of an assistant's own page. */
export function buildOutreachDetailUrl(agentId: number, options: OutreachDetailOptions = {}): string {
  const query = new URLSearchParams({ agentId: String(agentId) });
  for (const option of Object.keys(FIELDS) as (keyof typeof FIELDS)[]) {
    const value = options[option];
    if (value) query.set(FIELDS[option], String(value));
  }
  return `${ROUTES.OUTREACH_DETAIL}?${query}`;
}

/** Tabs of an assistant's own page. */
const OUTREACH_TAB_QUERY_VALUES = ['task_config', 'prospect_pool', 'dashboard', 'email_records'] as const;
type OutreachDetailTab = (typeof OUTREACH_TAB_QUERY_VALUES)[number];
const isOutreachDetailTab = (value: unknown): value is OutreachDetailTab =>
  OUTREACH_TAB_QUERY_VALUES.some((tab) => tab === value);
/** Null if the address names no tab; an unknown name opens the settings. */
export function peekOutreachTabFromUrl(): OutreachDetailTab | null {
  const tab = readPageQuery('tab');
  if (!tab) return null;
  return isOutreachDetailTab(tab) ? tab : 'task_config';
}
export const readOutreachTabFromUrl = (): OutreachDetailTab => peekOutreachTabFromUrl() ?? 'task_config';

/** The customers of the pool that a link filters by. */
export interface PoolEntry {
  adviceStates?: string;
  companyName?: string;
}

/** Adds the filter to an assistant's address. An address without a query names no assistant and stays unchanged. */
export function appendOutreachPoolEntryQuery(address: string, entry: PoolEntry | null): string {
  const path = address.trim();
  const advice = entry?.adviceStates?.trim();
  const company = entry?.companyName?.trim();
  if (!path.includes('?') || !(advice || company)) return path;
  const [route = '', text] = path.split('?');
  const query = new URLSearchParams(text);
  if (advice) query.set(OUTREACH_POOL_ADVICE_PARAM, advice);
  if (company) query.set(OUTREACH_POOL_COMPANY_PARAM, company);
  return `${route}?${query}`;
}
