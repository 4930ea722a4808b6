import { hasStatus, isAwaitingApproval, isEmailStep, stepDraftText } from '../../approval/plan-steps';
import { htmlToPlainText } from '@/design/mail-html/sanitize';
import { useByTheClock } from '@/platform/time';
import type { OutreachPlanStep } from '../../model/plan';
import {
  isExpandablePlanAction,
  resolvePlanActionShortLabel,
  resolvePlanStepIcon,
  resolveStepChannelLabel,
  resolveStepContactEmail,
  resolveStepContactLine,
  resolveStepContactTitle,
} from '../model/step-facts';
import {
  resolveLastSentBadge,
  resolveStepEmailTrackingBadge,
  resolveStepTimeLabel,
} from '../model/step-labels';
import { isDoneStepStatus, resolveStepStatusLabel, resolveStepStatusTone } from '../../model/step-status';
import { usePoolCompact } from './compact';
import { STEP_ICONS } from './step-icons';
import { OutreachPoolTaskRow, type OutreachPoolTaskRowProps } from './OutreachPoolTaskRow';

const LONGEST_SUMMARY = 120;

const isOpenStep = (step: OutreachPlanStep) => hasStatus(step, 'PENDING') || isAwaitingApproval(step);

/** What stands in the row while its text is folded. */
function summaryOf(step: OutreachPlanStep, body: string, quotesText: boolean): string {
  const why = step.rationale?.trim();
  const canExpand = isExpandablePlanAction(step.action);
  if (why || (canExpand && !quotesText)) return why ?? '';
  const text = htmlToPlainText(body);
  return canExpand && text.length > LONGEST_SUMMARY ? `${text.slice(0, LONGEST_SUMMARY)}…` : text;
}

interface StepRowProps extends Pick<
  OutreachPoolTaskRowProps,
  | 'expanded'
  | 'onToggleExpand'
  | 'expandedContent'
  | 'holdsContent'
  | 'immediateSendOption'
  | 'secondaryAction'
  | 'primaryAction'
  | 'blockedReason'
> {
  step: OutreachPlanStep;
  timezone: string | null | undefined;
  /** The text that is shown when it is not the step's own. */
  body?: string;
  /** The beginning of a mail stands in its row, for the user is to decide on it. */
  quotesText?: boolean;
  onOpenRecords?: ((recordId: number | null) => void) | undefined;
}

/** A step of a plan, with all that is known of it. */
export function StepRow({
  step,
  timezone,
  body = stepDraftText(step),
  quotesText = false,
  onOpenRecords,
  onToggleExpand,
  ...row
}: StepRowProps) {
  const compact = usePoolCompact();
  const isEmail = isEmailStep(step);
  const timeLabel = useByTheClock(() => resolveStepTimeLabel(step, { compact, timezone }));
  const lastSent = () => (isEmail && isOpenStep(step) ? resolveLastSentBadge(step.last_sent_at) : null);
  // "仅过去 3 小时" counts on while the card stands open.
  useByTheClock(() => lastSent()?.label ?? null);
  const record = step.email_record_id ?? null;
  const hasRecord =
    isEmail && (record !== null || isDoneStepStatus(step.status) || hasStatus(step, 'FAILED'));
  return (
    <OutreachPoolTaskRow
      {...row}
      isAmongOpening
      actionLabel={resolvePlanActionShortLabel(step.action)}
      ActionIcon={STEP_ICONS[resolvePlanStepIcon(step.action)]}
      statusLabel={resolveStepStatusLabel(step.status)}
      statusTone={isAwaitingApproval(step) ? 'awaiting' : resolveStepStatusTone(step.status)}
      contactLine={resolveStepContactLine(step)}
      contactTitle={resolveStepContactTitle(step)}
      contactEmail={resolveStepContactEmail(step)}
      channelLabel={resolveStepChannelLabel(step.action)}
      trackingBadge={resolveStepEmailTrackingBadge(step)}
      lastSentBadge={lastSent()}
      timeLabel={timeLabel}
      summary={summaryOf(step, body, quotesText)}
      onToggleExpand={
        isExpandablePlanAction(step.action) && (body || stepDraftText(step) || row.expanded)
          ? onToggleExpand
          : undefined
      }
      onOpenRecord={onOpenRecords && hasRecord ? () => onOpenRecords(record) : undefined}
    />
  );
}
