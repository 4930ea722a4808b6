import { useRef, useState } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { useScreenFlag } from '@/design/theme';
import { useCurrentMinute } from '@/platform/time';
import { resolveOutreachAssistantIdleReason } from '../../model/work-state';
import { isCompactWindow } from '../cards/compact';
import { resolvePlanSummaryLines } from '../model/digest-text';
import { formatDailySummaryMetricsTitle, resolveDailySummaryMetricsWindow } from '../model/digest-window';
import { MetricsColumn } from './MetricsColumn';
import { PlanColumn } from './PlanColumn';
import type { OutreachDailySummaryCardProps } from './props';
import type { SummaryContent } from './summary-content';
import styles from './summary.module.css';

/** Below this width the columns are stacked. */
const STACKED_MAX_WIDTH = 680;

/** Yesterday's progress and today's plan side by side; stacked if there is little room. */
export function DayColumns({
  card,
  content,
}: {
  card: OutreachDailySummaryCardProps;
  content: SummaryContent;
}) {
  const { summary, agent, onOpenEmailRecords } = card;
  const now = useCurrentMinute();
  const box = useRef<HTMLElement>(null);
  const metrics = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [metricsHeight, setMetricsHeight] = useState(0);
  useOnLayout(box, ({ nativeEvent: { layout } }) => setWidth(layout.width));
  useOnLayout(metrics, ({ nativeEvent: { layout } }) =>
    // Ignores changes of a pixel, which would cause a layout loop with the text next to it.
    setMetricsHeight((last) => (Math.abs(layout.height - last) >= 2 ? layout.height : last)),
  );
  const isWindowNarrow = useScreenFlag(isCompactWindow);
  const isStacked = isWindowNarrow || (width > 0 && width < STACKED_MAX_WIDTH);
  const metricsWindow =
    card.metricsWindow ??
    resolveDailySummaryMetricsWindow({
      digestDate: summary.work_date,
      workdays: agent?.prompt_slots?.schedule?.workdays,
      metricsDate: summary.yesterday_metrics?.work_date ?? summary.work_date,
    });
  return (
    <section ref={box} className={styles.card} data-stacked={isStacked || undefined} aria-label="每日小结">
      <div className={styles.metrics}>
        <div ref={metrics} className={styles.column}>
          <MetricsColumn
            title={formatDailySummaryMetricsTitle(metricsWindow)}
            cards={content.metrics}
            onOpenEmails={() => onOpenEmailRecords(metricsWindow)}
          />
        </div>
      </div>
      <div className={styles.column} data-plan>
        <PlanColumn
          // The read marks belong to one assistant.
          key={agent?.id ?? 'all'}
          card={card}
          content={content}
          idleReason={agent && resolveOutreachAssistantIdleReason(agent, new Date(now))}
          summaryLines={resolvePlanSummaryLines({
            compact: isStacked,
            metricsHeight,
            hasFeaturedCard: content.featured !== undefined,
            otherCardCount: content.others.length,
          })}
        />
      </div>
    </section>
  );
}
