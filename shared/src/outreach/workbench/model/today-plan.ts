import { numberOrZero } from '@/platform/read-value';
import type {
  OutreachDailyDigest,
  OutreachDayMetrics,
  OutreachTodayPlanData,
} from '../../model/daily-digest';
import { localDateKey } from './local-date';

const counts = <Key extends string>(from: Partial<Record<Key, number>> | undefined, ...keys: Key[]) =>
  Object.fromEntries(keys.map((key) => [key, numberOrZero(from?.[key])])) as Record<Key, number>;

const metricsOf = (totals: Partial<OutreachDayMetrics>, work_date: string): OutreachDayMetrics => ({
  work_date,
  ...counts(totals, 'prospects_touched', 'purchase_intent', 'likes', 'comments'),
  email: counts(totals.email, 'sent', 'read', 'replied'),
  invite: counts(totals.invite, 'sent', 'accepted'),
  linkedin_message: counts(totals.linkedin_message, 'sent', 'read', 'replied'),
});

/** Builds one digest for all assistants on the board, whose totals the service has added up. */
export function buildWorkbenchTodayPlanSummary(
  plan: OutreachTodayPlanData | null | undefined,
): OutreachDailyDigest | null {
  if (!plan) return null;
  const { totals = {}, sections = [], agents = [] } = plan;
  const hasMetrics =
    typeof totals.prospects_touched === 'number' ||
    typeof totals.purchase_intent === 'number' ||
    Boolean(totals.email);
  if (!hasMetrics && !sections.length && !agents.length) return null;
  const [firstAgent] = agents;
  if (agents.length === 1 && firstAgent?.latest) return firstAgent.latest;
  const metrics = hasMetrics ? totals : {};
  const receivedDate = plan.work_date?.trim() || totals.work_date?.trim() || '';
  // If one date is missing, the other is used. Without both, the plan is today's; the metrics are not, so their date stays empty.
  const work_date = receivedDate || (localDateKey(new Date()) ?? '');
  return {
    work_date,
    yesterday_metrics: metricsOf(metrics, metrics.work_date || receivedDate),
    today_plan: { work_date, sections },
  };
}
