import { readUtc } from '@/platform/time';
import { clockTime, monthAndDay } from '@/platform/time/digits';
import { hasStatus, isAwaitingApproval, isAwaitingSending, isEmailStep } from '../../approval/plan-steps';
import type { OutreachPlanStep } from '../../model/plan';
import { formatPlanClock } from '../../model/plan-clock';
import { deliveryBadge, readDeliveryState, type DeliveryState } from '../../parts/delivery-badge';
import type { EmailTrackingBadgeSpec } from '../../parts/OutreachEmailTrackingBadge';
import { formatPoolClock, isFuture, isSameLocalCalendarDay } from './clock';
import { isDoneStepStatus, resolveStepStatusTone } from '../../model/step-status';

const AWAITING_SUFFIX = '· 待批准';
const ONE_MINUTE_MS = 60_000;
const ONE_HOUR_MS = 60 * ONE_MINUTE_MS;
const ONE_DAY_MS = 24 * ONE_HOUR_MS;

export const isStepScheduledInFuture = ({ scheduled_at }: OutreachPlanStep, now = new Date()): boolean =>
  isFuture(scheduled_at, now);

/** The time at which a step runs or ran. */
export function resolveStepTimeLabel(
  step: OutreachPlanStep | null | undefined,
  {
    compact = false,
    now = new Date(),
    timezone,
  }: { compact?: boolean; now?: Date; timezone?: string | null | undefined } = {},
): string | null {
  if (!step) return null;
  const { status, scheduled_at, executed_at } = step;
  const tone = resolveStepStatusTone(status);
  // In `timezone` (by default Beijing's), or in the device's own zone if the device does not know that one.
  const clockOf = (time: typeof scheduled_at) => formatPlanClock(time, timezone) ?? formatPoolClock(time);
  if (tone === 'skipped') return null;
  if (tone === 'done') {
    const clock = clockOf(executed_at);
    return clock && `已于 ${clock}发送`;
  }
  if (isAwaitingSending(step) && step.send_immediately) return '即将立即发送';
  const clock = clockOf(scheduled_at);
  if (!clock) return null;
  const label = `${isFuture(scheduled_at, now) ? '将于' : '原定于'} ${clock}发送`;
  return isAwaitingApproval(step) && !compact ? `${label} ${AWAITING_SUFFIX}` : label;
}

export interface LastSentBadge {
  label: string;
  /** "recent": less than a day ago, so the user may want to wait. */
  tone: 'first' | 'recent' | 'normal';
}
/** When the last mail to this contact was sent. */
export function resolveLastSentBadge(time: string | null | undefined, now = new Date()): LastSentBadge {
  const sent = readUtc(time);
  if (!sent) return { label: '首次给该联系人发信（此前未发过信）', tone: 'first' };
  const day = isSameLocalCalendarDay(sent, now) ? '今天' : monthAndDay(sent);
  const elapsed = Math.max(0, now.getTime() - sent.getTime());
  const badge = (elapsedText: string, tone: LastSentBadge['tone'] = 'recent') => ({
    label: `上次发信：${day} ${clockTime(sent)}（${elapsedText}）`,
    tone,
  });
  if (elapsed < ONE_MINUTE_MS) return badge('刚刚发出');
  const minutes = Math.floor((elapsed % ONE_HOUR_MS) / ONE_MINUTE_MS);
  if (elapsed < ONE_HOUR_MS) return badge(`仅过去 ${minutes} 分钟`);
  const hours = Math.floor((elapsed % ONE_DAY_MS) / ONE_HOUR_MS);
  if (elapsed < ONE_DAY_MS) return badge(`仅过去 ${hours} 小时${minutes ? ` ${minutes} 分钟` : ''}`);
  return badge(`已过去 ${Math.floor(elapsed / ONE_DAY_MS)} 天${hours ? ` ${hours} 小时` : ''}`, 'normal');
}

/** As reported for the mail, else derived from the step's status; undefined until the mail is sent. */
function deliveryStateOf(step: OutreachPlanStep): DeliveryState | undefined {
  const reported = readDeliveryState(step.email_status);
  if (reported) return reported;
  if (hasStatus(step, 'FAILED')) return 'failed';
  return isDoneStepStatus(step.status) ? 'delivered' : undefined;
}
export function resolveStepEmailTrackingBadge(step: OutreachPlanStep): EmailTrackingBadgeSpec | null {
  const state = isEmailStep(step) ? deliveryStateOf(step) : undefined;
  return state ? deliveryBadge(state, step) : null;
}
