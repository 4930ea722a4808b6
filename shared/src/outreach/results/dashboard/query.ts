import type { OutreachDashboardV2Data, OutreachDashboardDrill } from '../../model/dashboard';
import { periodOptions } from '../../parts/period';

export const DASHBOARD_PERIOD_OPTIONS = periodOptions('全部');
export const TREND_GRAIN_OPTIONS = [
  { value: 'day', label: '按日' },
  { value: 'month', label: '按月' },
] as const;
/** Filter options for the list of companies. */
export const STATUS_OPTIONS = [
  { value: '', label: '全部状态' },
  { value: 'connected', label: '已建联' },
  { value: 'replied', label: '已回复' },
  { value: 'opened', label: '已打开' },
  { value: 'delivered', label: '已送达' },
  { value: 'bounced', label: '退信' },
];
export const SORT_OPTIONS = [
  { value: 'recent', label: '按最近触达' },
  { value: 'replies', label: '按回复' },
  { value: 'opens', label: '按打开' },
];
/** Set by the service. */
const COMPANY_PAGE_SIZE = 8;

/** The dashboard's filters, except the assistants, which the workbench holds. */
export interface DashboardFilter {
  period: string;
  start: string;
  end: string;
  companyQ: string;
  country: string;
  companyStatus: string;
  sort: string;
  companyPage: number;
  /** "auto": the service chooses it by the length of the period. */
  trendGrain: string;
}
export const DEFAULT_FILTER: DashboardFilter = {
  period: 'all',
  start: '',
  end: '',
  companyQ: '',
  country: '',
  companyStatus: '',
  sort: 'recent',
  companyPage: 1,
  trendGrain: 'auto',
};

/** The service expects the selected assistants in `agentIds`, and a single one in `agentId` too. */
export const toAgentQuery = (agentIds: readonly number[]) => ({
  agentId: agentIds.length === 1 ? agentIds[0] : undefined,
  agentIds,
});

export const companyPages = (total: number): number => Math.max(1, Math.ceil(total / COMPANY_PAGE_SIZE));
export const companyRange = (page: number, total: number): string =>
  `显示 ${total ? (page - 1) * COMPANY_PAGE_SIZE + 1 : 0} - ${Math.min(page * COMPANY_PAGE_SIZE, total)} / 共 ${total} 家`;

/**
 * Returns the link from a figure to the mails that it counts. Contains the period's first and last day instead of its name: "today"
 * may mean another day by now.
 */
export function buildPeriodDrill(
  period: OutreachDashboardV2Data['period'],
  extra: Omit<OutreachDashboardDrill, 'tab'> = {},
): OutreachDashboardDrill {
  const tab = 'email_records';
  if (!period || period.kind === 'all') return { tab, period: 'all', ...extra };
  const { start = '', end = '' } = period;
  return { tab, period: 'custom', start, end, ...extra };
}
