import { CalendarDays, ChevronRight } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { GeneralPressable } from '@/design/controls/pressable';
import { formatCount } from '@/platform/format-count';
import type { MetricCard } from './metric-cards';
import styles from './summary.module.css';

interface MetricsColumnProps {
  title: string;
  cards: readonly MetricCard[];
  onOpenEmails: (() => void) | undefined;
}

/** The results of the last workday. */
export const MetricsColumn = ({ title, cards, onOpenEmails }: MetricsColumnProps) => (
  <>
    <h3 className={styles.title}>
      <CalendarDays size={16} aria-hidden />
      <span className={styles.lines}>{title}</span>
    </h3>
    {cards.length ? (
      cards.map((card) => (
        <GeneralPressable
          key={card.key}
          className={styles.metric}
          hoverEnabled={card.key === 'email'}
          {...(card.key === 'email' && onOpenEmails
            ? { onPress: onOpenEmails, accessibilityLabel: `${card.label}，去看看发信记录` }
            : {})}
        >
          <Metric card={card} hasLink={card.key === 'email' && onOpenEmails !== undefined} />
        </GeneralPressable>
      ))
    ) : (
      <p className={styles.none}>昨日无进展</p>
    )}
  </>
);

const Metric = ({
  card: { Icon, label, value, unit, details },
  hasLink,
}: {
  card: MetricCard;
  hasLink: boolean;
}) => (
  <>
    <p className={styles.label}>
      <Icon size={14} aria-hidden />
      {label}
      {hasLink ? (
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
  </>
);
