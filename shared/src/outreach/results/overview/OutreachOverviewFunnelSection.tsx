import { ChevronRight, Clock } from 'lucide-react';
import type { OutreachOverviewFunnel } from './data';
import styles from './overview.module.css';

interface OutreachOverviewFunnelSectionProps {
  funnel: OutreachOverviewFunnel | null | undefined;
  onPressPendingHandoff: () => void;
  onPressPaused: () => void;
  onPressBounced: () => void;
  /** Missing if 发信记录 is disabled for the user. */
  onOpenEmailRecords?: (() => void) | undefined;
}

/** Counts of sent, opened and answered mails, and tasks that need the user. */
export function OutreachOverviewFunnelSection(props: OutreachOverviewFunnelSectionProps) {
  const { funnel, onOpenEmailRecords } = props;
  if (!funnel) return null;
  const { sent, opened, replied, open_rate, reply_rate, todos = {}, hint } = funnel;
  const stages = [
    { caption: '已发送', count: sent, rate: '' },
    { caption: '已打开', count: opened, rate: `打开率 ${open_rate}%` },
    { caption: '已回复', count: replied, rate: `回复率 ${reply_rate}%` },
  ];
  const pills = [
    {
      label: '待人工接管',
      kind: 'handoff',
      count: todos.pending_handoff,
      onPress: props.onPressPendingHandoff,
    },
    { label: '已暂停', kind: 'paused', count: todos.paused, onPress: props.onPressPaused },
    { label: '退信', kind: 'bounced', count: todos.bounced, onPress: props.onPressBounced },
  ];
  return (
    <section className={styles.funnel} aria-label="触达数据">
      {onOpenEmailRecords ? (
        <button type="button" className={styles.records} onClick={onOpenEmailRecords}>
          查看发信记录{sent > 0 ? ` (${sent})` : ''} →
        </button>
      ) : null}
      <div className={styles.progress}>
        <ol>
          {stages.map(({ caption, count, rate }, index) => (
            <li key={caption}>
              {index ? <ChevronRight size={16} aria-hidden /> : null}
              <span>
                <b data-opened={caption === '已打开' || undefined}>
                  {count}
                  <small>封</small>
                </b>
                {caption}
                <small>{rate}</small>
              </span>
            </li>
          ))}
        </ol>
        <div className={styles.todos} role="group" aria-label="待你处理">
          <h4>待你处理</h4>
          {pills.map(({ label, kind, count = 0, onPress }) => (
            <button key={kind} type="button" data-kind={kind} disabled={count <= 0} onClick={onPress}>
              {label} {count}
            </button>
          ))}
        </div>
      </div>
      {hint ? (
        <p className={styles.hint}>
          <Clock size={14} aria-hidden />
          {hint}
        </p>
      ) : null}
    </section>
  );
}
