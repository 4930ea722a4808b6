import { Send } from 'lucide-react';
import { isAwaitingSending, isEmailStep } from '../../approval/plan-steps';
import { summarizeSendablePendingEmails } from '../../approval/sendable-mails';
import { busyKeys } from '../board/busy-key';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { PoolCardProps } from './props';
import type { TaskRowAction } from './OutreachPoolTaskRow';

const PAUSED = '暂停中 · 不可发';

/** Sends the next mail to each contact of a plan if it is approved. Null if none is. */
export function sendCardNowButton(
  plan: OutreachPlanCard,
  { actions, readOnly, busyKey }: PoolCardProps,
  isPaused: boolean,
) {
  const { firstStepKeys, sendableCount } = summarizeSendablePendingEmails(plan);
  const contactCount = firstStepKeys.length;
  if (readOnly || !contactCount) return null;
  const isSending = busyKey === busyKeys.sendCard(plan);
  return {
    label: isPaused ? PAUSED : isSending ? '发送中...' : `全部立即发送 (${contactCount})`,
    disabled: isPaused || busyKey !== '',
    onPress: () => actions.onSendCardNow(plan),
    contactCount,
    mailCount: sendableCount,
  };
}

/** Sends one approved mail ahead of schedule. Null if not possible. */
export function sendStepNowAction(
  plan: OutreachPlanCard,
  step: OutreachPlanStep,
  { actions, readOnly, busyKey }: PoolCardProps,
  isPaused: boolean,
): TaskRowAction | null {
  const isScheduled = isAwaitingSending(step) && !step.send_immediately;
  if (readOnly || !step.step_key || !isEmailStep(step) || !isScheduled) return null;
  const busy = busyKey === busyKeys.sendStep(plan, step.step_key);
  return {
    label: isPaused ? PAUSED : busy ? '发送中...' : '立即发送',
    Icon: Send,
    variant: isPaused ? 'disabled' : 'outlineBrand',
    busy,
    disabled: busyKey !== '',
    onPress: () => actions.onSendStepNow(plan, step),
  };
}
