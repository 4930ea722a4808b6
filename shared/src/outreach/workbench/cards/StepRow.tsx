import {
  hasStatus,
  isAwaitingApproval,
  isEmailStep,
  isUnsent,
  stepDraftText,
} from '../../approval/plan-steps';
import { htmlToPlainText } from '@/design/mail-html/sanitize';
import { useTimeText } from '@/platform/time';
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

const MAX_SUMMARY_LENGTH = 120;

/** The text of the collapsed row. */
function summaryOf(step: OutreachPlanStep, body: string, quotesText: boolean): string {
  const rationale = step.rationale?.trim();
  if (rationale) return rationale;
  if (!isExpandablePlanAction(step.action)) return htmlToPlainText(body);
  if (!quotesText) return '';
  const text = htmlToPlainText(body);
  return text.length > MAX_SUMMARY_LENGTH ? `${text.slice(0, MAX_SUMMARY_LENGTH)}…` : text;
}

interface StepRowProps extends Pick<
  OutreachPoolTaskRowProps,
  | 'expanded'
  | 'onToggleExpand'
  | 'expandedContent'
  | 'keepsContentMounted'
  | 'immediateSendOption'
  | 'secondaryAction'
  | 'primaryAction'
> {
  step: OutreachPlanStep;
  timezone: string | null | undefined;
  /** Replaces the step's own text. */
  body?: string;
  /** Shows the beginning of the mail, because the user has to decide on it. */
  quotesText?: boolean;
  onOpenRecords: (recordId: number | null) => void;
}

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
  const timeLabel = useTimeText(() => resolveStepTimeLabel(step, { compact, timezone }));
  const lastSent = () => (isEmail && isUnsent(step) ? resolveLastSentBadge(step.last_sent_at) : null);
  // Re-renders when "仅过去 3 小时" changes.
  useTimeText(() => lastSent()?.label ?? null);
  const recordId = step.email_record_id ?? null;
  const hasRecord =
    isEmail && (recordId !== null || isDoneStepStatus(step.status) || hasStatus(step, 'FAILED'));
  // A mail that the user has emptied can still be opened, and stays open.
  const hasContent = Boolean(body || stepDraftText(step) || row.expanded);
  return (
    <OutreachPoolTaskRow
      {...row}
      alignsWithExpandable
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
      onToggleExpand={isExpandablePlanAction(step.action) && hasContent ? onToggleExpand : undefined}
      onOpenRecord={hasRecord ? () => onOpenRecords(recordId) : undefined}
    />
  );
}
