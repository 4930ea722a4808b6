import { SegmentedControl } from '@/design/controls/segments';
import type { OutreachDashboardTrend } from '../../model/dashboard';
import styles from './charts.module.css';
import { TREND_GRAIN_OPTIONS } from './query';
import { TrendChart, TrendLegend } from './TrendChart';

interface TrendCardProps {
  trend: OutreachDashboardTrend;
  periodLabel: string;
  grain: string;
  onGrainChange: (grain: 'day' | 'month') => void;
}

/** A chart of sent mails with their open and reply rates. */
export function TrendCard({ trend, periodLabel, grain, onGrainChange }: TrendCardProps) {
  const { labels, sent, open_rate, reply_rate } = trend;
  const isEmpty = !labels.length || ![...sent, ...open_rate, ...reply_rate].some((value) => value > 0);
  return (
    <section className={styles.card} aria-label="触达趋势">
      <header>
        <h3>触达趋势</h3>
        <SegmentedControl
          label="触达趋势的粒度"
          size="small"
          segments={TREND_GRAIN_OPTIONS.map((option) => ({
            ...option,
            accessibilityLabel: `${option.label}查看触达趋势`,
          }))}
          value={grain === 'month' ? 'month' : 'day'}
          onChange={onGrainChange}
        />
        <span>· {periodLabel}</span>
      </header>
      <TrendLegend />
      {isEmpty ? (
        <p className={styles.empty}>本周期暂无发送或转化趋势数据</p>
      ) : (
        // The key resets the selected point for a new trend.
        <TrendChart key={labels.join()} trend={trend} />
      )}
    </section>
  );
}
