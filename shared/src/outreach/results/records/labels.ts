import { formatCount } from '@/platform/format-count';
import type { OutreachEmailRecordsPage } from '../../model/email-record';
import { EMAIL_RECORD_PERIOD_OPTIONS, type PeriodValue } from '../../parts/period';
import { formatRate } from '../record/counts';

const periodFallbackLabel = (period: string): string =>
  EMAIL_RECORD_PERIOD_OPTIONS.find(({ value }) => value === period)?.label ?? '全部时间';

/** The selected period's label. Prefers the service's; before the response, custom days are formatted here. */
export const formatPeriod = (
  page: OutreachEmailRecordsPage | undefined,
  { period, start, end }: PeriodValue,
): string => {
  if (period === 'all') return '全部时间';
  const fallback = period === 'custom' && start && end ? `${start} 至 ${end}` : periodFallbackLabel(period);
  return page?.period?.selector_label || fallback;
};

/** One line with the results of the period. */
export function formatSummary(page: OutreachEmailRecordsPage | undefined, period: PeriodValue): string {
  if (!page) return '加载中…';
  const { sent = 0, delivery_rate, open_rate, reply_rate, bounce_rate } = page.summary ?? {};
  if (!sent) return `${formatPeriod(page, period)}暂无发信记录 · 先从「一键开始」发出第一封开发信`;
  return [
    `共 ${formatCount(sent)} 封开发信`,
    `送达率 ${formatRate(delivery_rate)}`,
    `打开率 ${formatRate(open_rate)}`,
    `回复率 ${formatRate(reply_rate)}`,
    `退信率 ${formatRate(bounce_rate)}`,
  ].join(' · ');
}
