import type { OutreachDailyDigest, OutreachPlanSection } from '../../model/daily-digest';
import { formatDigestMonthDay } from '../model/digest-window';
import { metricCards, type MetricCard } from './metric-cards';

/** What the daily summary shows. */
export interface SummaryContent {
  title: string;
  metrics: readonly MetricCard[];
  /** Sections with at least one company. */
  sections: readonly OutreachPlanSection[];
  /** The section about customer replies, which comes first. */
  featured: OutreachPlanSection | undefined;
  others: readonly OutreachPlanSection[];
}

/** Null if there is neither progress nor a plan to show. */
export function summaryContentOf(digest: Partial<OutreachDailyDigest>): SummaryContent | null {
  const { yesterday_metrics, today_plan, work_date } = digest;
  if (!yesterday_metrics && !today_plan) return null;
  const date = formatDigestMonthDay(today_plan?.work_date) || formatDigestMonthDay(work_date);
  const sections = today_plan?.sections?.filter(({ count }) => count > 0) ?? [];
  return {
    title: date ? `今日计划（${date}）` : '今日计划',
    metrics: metricCards(yesterday_metrics),
    sections,
    featured: sections.find(({ key }) => key === 'handoff'),
    others: sections.filter(({ key }) => key !== 'handoff'),
  };
}
