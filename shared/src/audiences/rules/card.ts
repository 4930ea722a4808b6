import type { AcquisitionAgent, AudienceCard } from '@/agents/model/record';
import { clockTime, monthAndDay, twoDigits } from '@/platform/time/digits';
import { toCount, toTimestamp } from './values';

/** `pending`: it has never run; `auto`: it runs on a schedule. */
type AudienceStatus = 'running' | 'auto' | 'pending' | 'manual';

type Scheduled = Pick<AcquisitionAgent, 'schedule_enabled' | 'schedule_cron'>;
export const hasAutoRun = ({ schedule_enabled, schedule_cron }: Scheduled): boolean =>
  schedule_enabled === true && Boolean(schedule_cron);

/** The status on an audience's card; the first match applies. */
export function resolveAudienceCardStatus(agent: AcquisitionAgent): { status: AudienceStatus; text: string } {
  const card: AudienceCard = agent.audience_card ?? {};
  if (card.is_running) {
    const { running_found_count: found, running_target_count: target } = card;
    const progress = typeof target === 'number' ? ` ${toCount(found)}/${target}` : '';
    return { status: 'running', text: `找客中${progress}` };
  }
  if (hasAutoRun(agent)) return { status: 'auto', text: '自动找客' };
  if (!toCount(card.customer_count) && !card.latest_run_at) return { status: 'pending', text: '待首跑' };
  return { status: 'manual', text: '手动维护' };
}

const WEEKDAY_LABELS: Readonly<Record<string, string>> = {
  0: '周日',
  1: '周一',
  2: '周二',
  3: '周三',
  4: '周四',
  5: '周五',
  6: '周六',
  7: '周日',
};
const isInteger = (field: string | undefined): field is string => /^\d+$/.test(field ?? '');

/** Describes the schedule of automatic runs. */
export function formatAudienceScheduleText({ schedule_enabled, schedule_cron }: Scheduled): string {
  const cron = schedule_cron?.trim();
  if (!schedule_enabled || !cron) return '自动找客';
  const [minute, hour, dayOfMonth, month, weekdays] = cron.split(/\s+/);
  if (!isInteger(minute) || !isInteger(hour) || weekdays === undefined) return '已开启自动找客';
  const time = `${twoDigits(hour)}:${twoDigits(minute)} 自动找客`;
  if (dayOfMonth !== '*' || month !== '*') return time;
  if (weekdays === '*') return `每天 ${time}`;
  // This client saves the second form, others the first.
  if (weekdays === '1-5' || weekdays === '1,2,3,4,5') return `工作日 ${time}`;
  const days = weekdays.split(',').flatMap((day) => WEEKDAY_LABELS[day.trim()] ?? []);
  return days.length ? `每${days.join('、')} ${time}` : time;
}

export function formatAudienceLastRunText(time: string | null | undefined): string {
  const at = toTimestamp(time);
  if (!at) return '上次找客 尚未找客';
  const date = new Date(at);
  return `上次找客 ${monthAndDay(date)} ${clockTime(date)}`;
}

/** Splits values, which users, audiences and other agents join with different separators. */
export const splitValues = (values: string | readonly string[] | undefined): string[] =>
  (typeof values === 'string' ? values.split(/[、,，/]/) : [...(values ?? [])])
    .map((value) => value.trim())
    .filter(Boolean);

/** The first values and the number of the others, such as "美国 · 德国 +1". */
function formatAudienceChipText(values: readonly string[], visibleCount: number): string {
  const rest = values.length - visibleCount;
  return values.slice(0, visibleCount).join(' · ') + (rest > 0 ? ` +${rest}` : '');
}

/** The conditions of an audience as short chips. */
export function chipsOf({ prompt_slots: { icp, seller } = {} }: AcquisitionAgent): string[] {
  return [
    formatAudienceChipText(splitValues(icp?.countries), 2),
    formatAudienceChipText(splitValues(icp?.company_types), 2),
    formatAudienceChipText(splitValues(seller?.main_products), 1),
  ].filter(Boolean);
}
