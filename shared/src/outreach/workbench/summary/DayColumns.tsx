import { useRef, useState } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { useScreenFlag } from '@/design/theme';
import { useThisMinute } from '@/platform/time';
import { resolveOutreachAssistantIdleReason } from '../../model/work-state';
import { isNarrowWindow } from '../cards/compact';
import { resolvePlanSummaryLines } from '../model/digest-text';
import {
  dailySummaryMetricsRange,
  formatDailySummaryMetricsTitle,
  resolveDailySummaryMetricsWindow,
} from '../model/digest-window';
import type { Day } from './day-of';
import { MetricsColumn } from './MetricsColumn';
import { PlanColumn } from './PlanColumn';
import type { OutreachDailySummaryCardProps } from './props';
import styles from './summary.module.css';

/** Below it the columns stand one above the other. */
const STACKED_MAX_WIDTH = 680;
/** 14 × 1.6. */
const LINE_HEIGHT = 22;

/** Yesterday on the left, today beside it; in a narrow place one above the other. */
export function DayColumns({ card, day }: { card: OutreachDailySummaryCardProps; day: Day }) {
  const { summary, agent, onOpenEmailRecords } = card;
  const now = useThisMinute();
  const box = useRef<HTMLElement>(null);
  const metrics = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [metricsHeight, setMetricsHeight] = useState(0);
  useOnLayout(box, ({ nativeEvent: { layout } }) => setWidth(layout.width));
  useOnLayout(metrics, ({ nativeEvent: { layout } }) =>
    // A pixel more or less would turn in a circle with the texts beside it.
    setMetricsHeight((last) => (Math.abs(layout.height - last) >= 2 ? layout.height : last)),
  );
  const isWindowNarrow = useScreenFlag(isNarrowWindow);
  const isStacked = isWindowNarrow || (width > 0 && width < STACKED_MAX_WIDTH);
  const covered =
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
            title={formatDailySummaryMetricsTitle(covered)}
            cards={day.metrics}
            onOpenEmails={onOpenEmailRecords && (() => onOpenEmailRecords(dailySummaryMetricsRange(covered)))}
          />
        </div>
      </div>
      <div className={styles.column} data-plan>
        <PlanColumn
          // What was read belongs to one assistant.
          key={agent?.id ?? 'all'}
          card={card}
          day={day}
          idle={agent && resolveOutreachAssistantIdleReason(agent, new Date(now))}
          lines={resolvePlanSummaryLines({
            compact: isStacked,
            metricsHeight,
            hasFeatured: day.featured !== undefined,
            gridCount: day.others.length,
            lineHeight: LINE_HEIGHT,
          })}
        />
      </div>
    </section>
  );
}
