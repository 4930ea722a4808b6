import { CalendarDays, ChevronRight } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { GeneralPressable } from '@/design/controls/pressable';
import { formatCount } from '@/platform/format-count';
import type { MetricCard } from './metric-cards';
import styles from './summary.module.css';

interface MetricsColumnProps {
  title: string;
  cards: readonly MetricCard[];
  onOpenEmails: () => void;
}

/** The results since the last workday. The card about mails opens their records. */
export const MetricsColumn = ({ title, cards, onOpenEmails }: MetricsColumnProps) => (
  <>
    <h3 className={styles.title}>
      <CalendarDays size={16} aria-hidden />
      <span className={styles.lines}>{title}</span>
    </h3>
    {cards.length ? (
      cards.map((card) => (
        <Metric key={card.key} card={card} onPress={card.key === 'email' ? onOpenEmails : undefined} />
      ))
    ) : (
      <p className={styles.none}>昨日无进展</p>
    )}
  </>
);

interface MetricProps {
  card: MetricCard;
  onPress: (() => void) | undefined;
}
const Metric = ({ card: { Icon, label, value, unit, details }, onPress }: MetricProps) => (
  <GeneralPressable
    className={styles.metric}
    hoverEnabled={onPress !== undefined}
    accessibilityLabel={onPress && `${label}，去看看发信记录`}
    onPress={onPress}
  >
    <p className={styles.label}>
      <Icon size={14} aria-hidden />
      {label}
      {onPress ? (
        // The surrounding card handles clicks and keys.
        <Button size="small" tone="quiet" tabIndex={-1} aria-label="去看看发信记录">
          去看看
          <ChevronRight size={14} aria-hidden />
        </Button>
      ) : null}
    </p>
    <p className={styles.value}>
      {formatCount(value)}
      <small>{unit}</small>
    </p>
    <dl className={styles.details}>
      {details.map((detail) => (
        <div key={detail.label}>
          <dt>{detail.label}</dt>
          <dd>
            <b>{detail.value}</b> {detail.unit}
          </dd>
        </div>
      ))}
    </dl>
  </GeneralPressable>
);
