import { Check, ChevronDown, ChevronRight, ChevronUp, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { Spinner } from '@/design/controls/loading';
import { GeneralPressable } from '@/design/controls/pressable';
import { OutreachEmailAddressPill } from '../../parts/OutreachEmailAddressPill';
import { OutreachEmailRecordLinkButton } from '../../parts/OutreachEmailRecordLinkButton';
import {
  OutreachEmailTrackingBadge,
  type EmailTrackingBadgeSpec,
} from '../../parts/OutreachEmailTrackingBadge';
import type { LastSentBadge } from '../model/step-labels';
import type { StepTone } from '../../model/step-status';
import { usePoolCompact } from './compact';
import { LastSentNote } from './LastSentNote';
import styles from './task-row.module.css';

export interface TaskRowAction {
  label: string;
  Icon?: LucideIcon | undefined;
  onPress: () => void;
  /** This action is running. */
  busy?: boolean;
  disabled?: boolean;
  /** `disabled`: not available now; the label gives the reason. */
  variant?: 'primary' | 'outlineBrand' | 'disabled';
}

export interface OutreachPoolTaskRowProps {
  actionLabel: string;
  ActionIcon: LucideIcon;
  statusLabel: string;
  statusTone: StepTone;
  contactLine?: string | null;
  contactTitle?: string | null;
  contactEmail?: string | null;
  channelLabel?: string | null;
  trackingBadge?: EmailTrackingBadgeSpec | null;
  lastSentBadge?: LastSentBadge | null;
  timeLabel: string | null;
  summary: string;
  /** Why the action failed, or is not possible. */
  blockedReason?: string | undefined;
  expanded: boolean;
  /** Leaves space for the arrow, to align with expandable rows. */
  alignsWithExpandable?: boolean;
  /** Omitted if there are no details. */
  onToggleExpand: (() => void) | undefined;
  expandedContent: ReactNode;
  /** Keeps the collapsed content mounted, for example during an upload. */
  keepsContentMounted?: boolean | undefined;
  onOpenRecord?: (() => void) | undefined;
  immediateSendOption?: { checked: boolean; disabled: boolean; onToggle: () => void } | null;
  secondaryAction?: TaskRowAction | null;
  primaryAction: TaskRowAction | null;
}

const RowButton = ({ action, isPrimary }: { action: TaskRowAction; isPrimary?: boolean }) => {
  const {
    label,
    Icon = isPrimary ? Check : undefined,
    busy = false,
    disabled = false,
    variant = 'primary',
  } = action;
  const isOff = variant === 'disabled';
  return (
    <Button
      tone={isPrimary && variant === 'primary' ? 'primary' : 'plain'}
      size="small"
      className={variant === 'outlineBrand' ? styles.outlined : undefined}
      disabled={disabled || busy || isOff}
      aria-busy={busy || undefined}
      // Takes the place of "批准": another press of Enter would send the mail.
      data-tab-only={variant === 'outlineBrand' || undefined}
      Icon={busy || isOff ? undefined : Icon}
      onClick={action.onPress}
    >
      {busy ? <Spinner size={14} color="currentColor" /> : null}
      {label}
    </Button>
  );
};

/** The contact and the mail's tracking; below them the last mail and a summary. */
function RowDetails({ row, time }: { row: OutreachPoolTaskRowProps; time: ReactNode }) {
  const { contactLine, contactTitle, contactEmail, channelLabel, lastSentBadge, summary } = row;
  return (
    <div className={styles.middle}>
      <div className={styles.line}>
        {contactLine || contactEmail ? (
          <span className={styles.contact}>
            <span aria-hidden>→</span>
            {contactLine ? <b title={contactLine}>{contactLine}</b> : null}
            {contactTitle ? <small title={contactTitle}>{contactTitle}</small> : null}
            <OutreachEmailAddressPill email={contactEmail} />
            {channelLabel ? <span className={styles.channel}>{channelLabel}</span> : null}
          </span>
        ) : null}
        <OutreachEmailTrackingBadge spec={row.trackingBadge} />
        {time}
      </div>
      {lastSentBadge ? <LastSentNote badge={lastSentBadge} /> : null}
      {summary ? (
        <p className={styles.summary} data-expanded={row.expanded || undefined}>
          {summary}
        </p>
      ) : null}
    </div>
  );
}

function RowActions({ row }: { row: OutreachPoolTaskRowProps }) {
  const { onOpenRecord, immediateSendOption, secondaryAction, primaryAction } = row;
  if (!onOpenRecord && !immediateSendOption && !secondaryAction && !primaryAction) return null;
  return (
    <div className={styles.actions}>
      {onOpenRecord ? <OutreachEmailRecordLinkButton onPress={onOpenRecord} /> : null}
      {immediateSendOption ? (
        <Checkbox
          className={styles.immediate}
          label="立即发送"
          title="批准后立即发送这封邮件"
          checked={immediateSendOption.checked}
          disabled={immediateSendOption.disabled}
          onChange={immediateSendOption.onToggle}
        />
      ) : null}
      {secondaryAction ? <RowButton action={secondaryAction} /> : null}
      {primaryAction ? <RowButton key={primaryAction.variant} action={primaryAction} isPrimary /> : null}
    </div>
  );
}

/** A planned, completed or proposed action. Clicks in it do not open the card. */
export function OutreachPoolTaskRow(row: OutreachPoolTaskRowProps) {
  const { actionLabel, ActionIcon, expanded, onToggleExpand } = row;
  const isCompact = usePoolCompact();
  const Caret = expanded ? ChevronDown : ChevronRight;
  const time = row.timeLabel ? <time>{row.timeLabel}</time> : null;
  return (
    <section className={styles.row} data-no-card-click data-compact={isCompact || undefined}>
      <div className={styles.main}>
        <GeneralPressable
          className={styles.facts}
          onPress={onToggleExpand}
          hoverEnabled={false}
          accessibilityLabel={onToggleExpand ? `${actionLabel} 展开详情` : undefined}
          webDomProps={onToggleExpand ? { 'aria-expanded': expanded } : undefined}
        >
          {isCompact ? null : onToggleExpand ? (
            <Caret size={16} aria-hidden className={styles.caret} />
          ) : row.alignsWithExpandable ? (
            <span className={styles.caret} />
          ) : null}
          <div className={styles.type}>
            <span className={styles.action} title={actionLabel}>
              <ActionIcon size={14} aria-hidden />
              <b>{actionLabel}</b>
            </span>
            <span className={styles.tone} data-tone={row.statusTone}>
              <i />
              {row.statusLabel}
            </span>
            {isCompact ? time : null}
          </div>
          <RowDetails row={row} time={isCompact ? null : time} />
        </GeneralPressable>
        <RowActions row={row} />
        {isCompact && onToggleExpand ? (
          <button
            type="button"
            className={styles.toggle}
            aria-label={`${actionLabel} ${expanded ? '收起' : '展开'}详情`}
            onClick={onToggleExpand}
          >
            {expanded ? '收起' : '展开'}
            {expanded ? <ChevronUp size={14} aria-hidden /> : <ChevronDown size={14} aria-hidden />}
          </button>
        ) : null}
      </div>
      {row.blockedReason ? <p className={styles.blocked}>{row.blockedReason}</p> : null}
      {onToggleExpand && (expanded || row.keepsContentMounted) ? (
        <div style={{ display: expanded ? 'contents' : 'none' }}>{row.expandedContent}</div>
      ) : null}
    </section>
  );
}
