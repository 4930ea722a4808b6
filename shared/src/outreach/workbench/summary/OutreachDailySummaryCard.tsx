import { ChevronDown, ClipboardList } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { useWorkSwitch } from '../../parts/use-work-switch';
import { resolveOutreachScheduleEnabled } from '../../model/work-state';
import { resolveEmptyDailySummaryLine } from '../model/digest-text';
import { DayColumns } from './DayColumns';
import type { OutreachDailySummaryCardProps } from './props';
import { summaryContentOf } from './summary-content';
import styles from './summary.module.css';

/** The daily summary of one assistant or of all: complete, collapsed, or a single line if there is nothing to report. */
export function OutreachDailySummaryCard(card: OutreachDailySummaryCardProps) {
  const { summary, agent, collapsible, collapsed, onToggleCollapsed, compactEmptySummary } = card;
  const content = summaryContentOf(summary);
  if (!content) return null;
  const { title, metrics, sections, featured, others } = content;
  const otherCompanies = others.reduce((sum, { count }) => sum + count, 0);
  const emptyLine = resolveEmptyDailySummaryLine({
    hasMetrics: metrics.length > 0,
    // Once customers have replied, the other plans do not count as open.
    remainingCompanies: featured ? 0 : otherCompanies,
    plannedCompanies: otherCompanies + (featured?.count ?? 0),
    scheduleEnabled: agent ? resolveOutreachScheduleEnabled(agent) : true,
  });
  if (compactEmptySummary && !collapsible && emptyLine) return <EmptyLine {...card} text={emptyLine} />;
  if (!collapsible || !collapsed) return <DayColumns card={card} content={content} />;
  return (
    <div className={styles.bar}>
      <ClipboardList size={16} aria-hidden />
      <p>
        <b>{title}</b>
        {' · '}
        {sections.map((section) => `${section.title} ${section.count}`).join(' · ') || '暂无今日计划'}
      </p>
      <Button size="small" tone="quiet" data-flush-right aria-expanded={false} onClick={onToggleCollapsed}>
        展开今日计划
        <ChevronDown size={14} aria-hidden />
      </Button>
    </div>
  );
}

function EmptyLine({
  agent,
  onToggleAgent,
  canEditAgent,
  text,
}: OutreachDailySummaryCardProps & { text: string }) {
  const { openDialog, dialog } = useWorkSwitch({
    enabled: false,
    toggle: async (enabled) => agent !== null && onToggleAgent(agent.id, enabled),
  });
  const canResume = agent && !resolveOutreachScheduleEnabled(agent) && canEditAgent;
  return (
    <div className={styles.bar}>
      <ClipboardList size={16} aria-hidden />
      <p title={text}>{text}</p>
      {canResume ? (
        <Button size="small" tone="quiet" onClick={openDialog}>
          恢复工作
        </Button>
      ) : null}
      {dialog}
    </div>
  );
}
