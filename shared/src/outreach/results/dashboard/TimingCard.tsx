import { useState } from 'react';
import type { OutreachDashboardTiming } from '../../model/dashboard';
import styles from './charts.module.css';
import { dayDelta, daysText } from './format';
import { PointPicker } from './PointPicker';

const MAX_BAR_HEIGHT = 48;

/** How long customers take to open a mail and to reply. */
export function TimingCard({ timing }: { timing: OutreachDashboardTiming }) {
  const { buckets } = timing;
  const [selectedLabel, setSelectedLabel] = useState<string | null>(null);
  const selectedIndex = buckets.findIndex((bucket) => bucket.label === selectedLabel);
  const maxCount = Math.max(1, ...buckets.map(({ open }) => open));
  const getValueText = (index: number) => {
    const bucket = buckets[index];
    return bucket ? `${bucket.label}天：打开 ${bucket.open} 封 · 回复 ${bucket.reply} 封` : '';
  };
  const medians = [
    { name: '首次打开 · 中位', days: timing.open_median_days, change: timing.open_delta_days },
    { name: '首次回复 · 中位', days: timing.reply_median_days, change: timing.reply_delta_days },
  ];
  return (
    <section className={styles.card} aria-label="回复时效">
      <header>
        <h3>回复时效</h3>
      </header>
      <dl className={styles.medians}>
        {medians.map(({ name, days, change }) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{daysText(days)}</dd>
            {dayDelta(change) ? <dd>{dayDelta(change)}</dd> : null}
          </div>
        ))}
      </dl>
      <p className={styles.caption}>首次打开时长分布（单位：天）</p>
      <p className={styles.selection}>{getValueText(selectedIndex)}</p>
      {buckets.length ? (
        <PointPicker
          label="首次打开时长分布，用左右键逐个查看"
          count={buckets.length}
          chosen={selectedIndex < 0 ? null : selectedIndex}
          onChoose={(index) => setSelectedLabel(index === null ? null : (buckets[index]?.label ?? null))}
          getValueText={getValueText}
          className={styles.bars}
        >
          {(index) => (
            <>
              {buckets[index]?.open}
              <i style={{ height: Math.max(4, ((buckets[index]?.open ?? 0) / maxCount) * MAX_BAR_HEIGHT) }} />
              {buckets[index]?.label}天
            </>
          )}
        </PointPicker>
      ) : null}
    </section>
  );
}
