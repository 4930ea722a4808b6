import { useState } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { Loaded } from '@/design/screen';
import { formatUtcToLocal } from '@/platform/time';
import type { EntitlementSegment } from '../../plans/api';
import { useTimeline } from '../../plans/use-timeline';
import styles from './timeline.module.css';

const INITIAL_ROWS = 3;

const formatSegmentRange = ({ start_at, end_at }: EntitlementSegment): string =>
  `${formatUtcToLocal(start_at)} → ${formatUtcToLocal(end_at)}`;

/** The current membership and those that follow it. */
export function MemberTimeline() {
  const [showsAll, setShowsAll] = useState(false);
  return (
    <Loaded reading={useTimeline()} name="会员时间线" loadingText="加载中…">
      {({ current, queue, queue_total_months: months }) => {
        const queued = queue ?? [];
        if (!current && !queued.length) return <EmptyNotice text="暂无会员时间线" />;
        const shown = showsAll ? queued : queued.slice(0, INITIAL_ROWS);
        return (
          <section className={styles.timeline}>
            {months > 0 ? <p>已排 {months} 个月</p> : null}
            <ol>
              {current ? <QueueRow label="当前" segment={current} muted={false} /> : null}
              {shown.map((segment) => (
                <QueueRow
                  key={segment.start_at}
                  label={`排队 ${segment.queue_position ?? 1}`}
                  segment={segment}
                  muted
                />
              ))}
            </ol>
            {shown.length < queued.length ? (
              <button type="button" onClick={() => setShowsAll(true)}>
                展开全部（还有 {queued.length - shown.length} 段）
              </button>
            ) : null}
          </section>
        );
      }}
    </Loaded>
  );
}

function QueueRow({ label, segment, muted }: { label: string; segment: EntitlementSegment; muted: boolean }) {
  const { tier_name, status, starts_in_days: days } = segment;
  const isActive = status === 'active';
  return (
    <li data-muted={muted || undefined}>
      <span>{label}</span>
      <b>{tier_name}</b>
      <em data-active={isActive || undefined}>
        {isActive ? '生效中' : days == null ? '排队中' : `还有 ${days} 天`}
      </em>
      <time>{formatSegmentRange(segment)}</time>
    </li>
  );
}
