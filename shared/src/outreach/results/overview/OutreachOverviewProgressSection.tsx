import { ChevronDown, ChevronUp } from 'lucide-react';
import { useMemo, useState } from 'react';
import { OutreachEmailAddressPill } from '../../parts/OutreachEmailAddressPill';
import { OutreachEmailTrackingBadge } from '../../parts/OutreachEmailTrackingBadge';
import { OutreachOverviewActionRow, type ActionRowProps } from './OutreachOverviewActionRow';
import type { OutreachOverviewKeyContacts, OutreachOverviewProgress } from './data';
import { groupByDay, findDaysToExpand, type ExpandTarget, type OverviewDay } from './days';
import { matchOverviewContactCard } from './match-contact';
import { OverviewEmptyText, OverviewSection, ReviseButton, type ReviseProps } from './OverviewSection';
import styles from './progress.module.css';
import { resolveOverviewDayEmailSummary } from './action-mail';

interface ProgressProps
  extends ReviseProps, Pick<ActionRowProps, 'onEdit' | 'onResend' | 'onOpenEmailRecords'> {
  progress: OutreachOverviewProgress | null | undefined;
  keyContacts: OutreachOverviewKeyContacts | null | undefined;
  resendingStepKey?: string | null;
  expandTarget?: ExpandTarget | null;
}

/** The mails to a company, sent and planned, and its replies, grouped by day. */
export function OutreachOverviewProgressSection(props: ProgressProps) {
  const { progress, keyContacts, resendingStepKey = null, expandTarget = null } = props;
  const days = useMemo(() => groupByDay(progress?.steps ?? []), [progress]);
  /** Days that were expanded (true) or collapsed (false); of the others, past ones are collapsed. */
  const [toggledDays, setToggledDays] = useState<Readonly<Record<string, boolean>>>({});
  const [appliedNonce, setAppliedNonce] = useState<number | null>(null);
  // Apply each target once, so that a reload does not expand days that the user has collapsed since.
  if (expandTarget && expandTarget.nonce !== appliedNonce) {
    setAppliedNonce(expandTarget.nonce);
    const opened = findDaysToExpand(days, expandTarget).map(({ key }) => [key, true] as const);
    setToggledDays({ ...toggledDays, ...Object.fromEntries(opened) });
  }
  return (
    <OverviewSection
      title="触达进展"
      subtitle={progress?.summary_line ?? ''}
      action={<ReviseButton onRevise={props.onRevise} reviseDisabled={props.reviseDisabled} />}
    >
      {days.length ? null : <OverviewEmptyText text="暂无触达进展" />}
      <ol className={styles.days}>
        {days.map((day) => {
          const isOpen = toggledDays[day.key] ?? !day.isPast;
          return (
            <li key={day.key} data-status={day.status}>
              <DayHead
                day={day}
                isOpen={isOpen}
                onToggle={() => setToggledDays((current) => ({ ...current, [day.key]: !isOpen }))}
              />
              {isOpen ? (
                <ul className={styles.rows}>
                  {day.actions.map((action, index) => (
                    <OutreachOverviewActionRow
                      key={action.event_id || action.step_key || index}
                      action={action}
                      onEdit={props.onEdit}
                      onResend={props.onResend}
                      isResending={resendingStepKey !== null && resendingStepKey === action.step_key}
                      onOpenEmailRecords={props.onOpenEmailRecords}
                      contact={matchOverviewContactCard(keyContacts, action)}
                    />
                  ))}
                </ul>
              ) : (
                <DaySummary day={day} onOpenEmailRecords={props.onOpenEmailRecords} />
              )}
            </li>
          );
        })}
      </ol>
    </OverviewSection>
  );
}

const DayHead = ({ day, isOpen, onToggle }: { day: OverviewDay; isOpen: boolean; onToggle: () => void }) => {
  const Caret = isOpen ? ChevronUp : ChevronDown;
  return (
    <button type="button" className={styles.day} aria-expanded={isOpen} onClick={onToggle}>
      <Caret size={16} aria-hidden />
      <span className={styles.label}>
        <b>{day.label}</b>
        {day.date ? <small>{day.date}</small> : null}
      </span>
      <span className={styles.dayTitle}>{day.title}</span>
      {day.isToday ? <em data-today>今天</em> : null}
      {day.statusLabel ? <em>{day.statusLabel}</em> : null}
    </button>
  );
};

function DaySummary({
  day,
  onOpenEmailRecords,
}: { day: OverviewDay } & Pick<ProgressProps, 'onOpenEmailRecords'>) {
  const summary = resolveOverviewDayEmailSummary(day.actions);
  return summary ? (
    <div className={styles.summary}>
      <OutreachEmailAddressPill email={summary.email} />
      <OutreachEmailTrackingBadge spec={summary.badge} />
      {onOpenEmailRecords ? (
        <button type="button" onClick={() => onOpenEmailRecords(summary.recordId)}>
          发信记录 →
        </button>
      ) : null}
    </div>
  ) : null;
}
