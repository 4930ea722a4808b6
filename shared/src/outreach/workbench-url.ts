import { getRawPathFromWindow, readPageQuery } from '@/routing/web-path';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import type { OutreachDashboardDrill } from './model/dashboard';

export const OUTREACH_WORKBENCH_TABS = [
  { key: 'workbench', label: '触达工作台' },
  { key: 'dashboard', label: '数据看板' },
  { key: 'email_records', label: '发信记录' },
] as const;
export type OutreachWorkbenchTab = (typeof OUTREACH_WORKBENCH_TABS)[number]['key'];

export const isOutreachWorkbenchTab = (value: unknown): value is OutreachWorkbenchTab =>
  OUTREACH_WORKBENCH_TABS.some(({ key }) => key === value);

export interface WorkbenchAddress {
  tab?: string | null | undefined;
  agentId?: number | null | undefined;
  status?: string | undefined;
  period?: string | undefined;
  start?: string | undefined;
  end?: string | undefined;
  sequenceNo?: number | undefined;
  adviceStates?: string | undefined;
  poolStatus?: string | undefined;
  companyBasicId?: number | undefined;
  recordId?: number | string | undefined;
  q?: string | undefined;
}
export function buildOutreachWorkbenchUrl(address: WorkbenchAddress = {}): string {
  const { tab, agentId } = address;
  const entries = {
    tab: tab === 'workbench' ? '' : tab,
    agentId: agentId && agentId > 0 ? agentId : '',
    status: address.status,
    period: address.period,
    start: address.start,
    end: address.end,
    sequence_no: address.sequenceNo,
    advice_states: address.adviceStates,
    pool_status: address.poolStatus,
    company_basic_id: address.companyBasicId,
    record_id: address.recordId,
    q: address.q,
  };
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(entries)) if (value) query.set(name, String(value));
  return query.size ? `${ROUTES.OUTREACH}?${query}` : ROUTES.OUTREACH;
}

/** The address of the sent mails that a dashboard figure counts. */
export const buildRecordsDrillAddress = (
  { sequence_no, company_basic_id, status, period, start, end }: OutreachDashboardDrill,
  agentId: number | null,
): WorkbenchAddress => ({
  tab: 'email_records',
  agentId,
  status,
  period,
  start,
  end,
  sequenceNo: sequence_no,
  companyBasicId: company_basic_id,
});

export const buildEmailRecordsDrillUrl = (figure: OutreachDashboardDrill, agentId: number | null): string =>
  buildOutreachWorkbenchUrl(buildRecordsDrillAddress(figure, agentId));

export const readOutreachWorkbenchTabFromUrl = (): OutreachWorkbenchTab => {
  const tab = readPageQuery('tab');
  return isOutreachWorkbenchTab(tab) ? tab : 'workbench';
};
const readInteger = (name: string): number | null => {
  const text = readPageQuery(name) ?? '';
  return /^\d+$/.test(text) ? Number(text) : null;
};
export const readOutreachAgentIdFromUrl = (): number | null => readInteger('agentId');

/** The filter for sent mails in the address. Each new object is applied to the list, even with the same values. */
export interface RecordsEntry {
  companyId: number | null;
  recordId: number | null;
  status: string;
  period: string;
  start: string;
  end: string;
  q: string;
  sequenceNo: number | null;
}
const readPositiveInteger = (name: string): number | null => readInteger(name) || null;
export const readRecordsEntryFromUrl = (): RecordsEntry => ({
  companyId: readPositiveInteger('company_basic_id'),
  recordId: readPositiveInteger('record_id'),
  status: readPageQuery('status') ?? '',
  period: readPageQuery('period') ?? '',
  start: readPageQuery('start') ?? '',
  end: readPageQuery('end') ?? '',
  q: readPageQuery('q') ?? '',
  sequenceNo: readPositiveInteger('sequence_no'),
});

/** In links to an assistant's detail page, "schedule" opens its settings. */
export const readOutreachFocusFromUrl = (): string | null => readPageQuery('focus')?.trim() || null;

/** False on an assistant's own pages, whose paths begin with the workbench's. */
export const isOnOutreachWorkbenchRoot = (): boolean =>
  /\/outreach(?!\/(detail|new)\b)/.test(getRawPathFromWindow());
