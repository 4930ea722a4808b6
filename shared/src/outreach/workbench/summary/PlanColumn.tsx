import { ChevronUp, ClipboardList } from 'lucide-react';
import { Button } from '@/design/controls/button';
import type { OutreachAssistantIdleReason } from '../../model/work-state';
import type { OutreachPlanSection } from '../../model/daily-digest';
import { OutreachIdleAssistantCard } from './OutreachIdleAssistantCard';
import { PlanSectionCard } from './PlanSectionCard';
import type { OutreachDailySummaryCardProps } from './props';
import type { SummaryContent } from './summary-content';
import styles from './summary.module.css';
import { useReadMarks } from './use-read-marks';

interface PlanColumnProps {
  card: OutreachDailySummaryCardProps;
  content: SummaryContent;
  idleReason: OutreachAssistantIdleReason;
  /** Lines of a summary before it is expanded. */
  summaryLines: number;
}

/** Today's plan, with links to the companies concerned. */
export function PlanColumn({ card, content, idleReason, summaryLines }: PlanColumnProps) {
  const { title, featured, others } = content;
  const { agent, collapsible, onToggleCollapsed, onFilterByAdvice } = card;
  const { isUnread, markRead } = useReadMarks(agent?.id ?? null);
  const renderSection = (section: OutreachPlanSection) => (
    <PlanSectionCard
      key={section.key || section.title}
      section={section}
      featured={section === featured}
      unread={isUnread(section)}
      summaryLines={summaryLines}
      onOpen={() => {
        void markRead(section);
        onFilterByAdvice(section.key.trim());
      }}
    />
  );
  return (
    <>
      <h3 className={styles.title}>
        <ClipboardList size={16} aria-hidden />
        {title}
        {collapsible ? (
          <Button size="small" tone="quiet" data-flush-right aria-expanded onClick={onToggleCollapsed}>
            收起今日计划
            <ChevronUp size={14} aria-hidden />
          </Button>
        ) : null}
      </h3>
      {agent && idleReason ? (
        <div className={styles.idle}>
          <p>
            小助手在休息，暂无今日工作计划哦
            <br />
            {idleReason === 'paused'
              ? card.canEditAgent && '点击恢复工作重新激活小助手吧'
              : card.onEditSchedule && '调整小助手的排班'}
          </p>
          <OutreachIdleAssistantCard
            agent={agent}
            workState={idleReason}
            canEdit={card.canEditAgent}
            onResume={card.onToggleAgent}
            onEditSchedule={card.onEditSchedule}
          />
        </div>
      ) : (
        <>
          {featured ? renderSection(featured) : null}
          {others.length ? <div className={styles.grid}>{others.map(renderSection)}</div> : null}
          {!featured && !others.length ? <p className={styles.none}>暂无今日计划</p> : null}
        </>
      )}
    </>
  );
}
