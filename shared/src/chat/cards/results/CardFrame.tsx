import { ArrowUpRight, type LucideIcon } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import type { CardText } from './card-texts';
import styles from './cards.module.css';

interface CardFrameProps {
  kind: 'prospects' | 'company' | 'report' | 'customs';
  icon: LucideIcon;
  text: CardText;
  /** What it opens stands beside the chat now. */
  isOpen?: boolean;
  /** In place of the arrow. */
  badge?: React.ReactNode;
  onPress(): void;
}

/** The look that all results inside an answer share. */
export function CardFrame(props: CardFrameProps) {
  const { kind, icon: Icon, isOpen = false, badge, onPress } = props;
  const { title, status, isFinished, details } = props.text;
  return (
    <GeneralPressable
      className={styles.card}
      hoverType="shadow"
      webDomProps={{ 'data-kind': kind, 'data-open': isOpen || undefined }}
      onPress={onPress}
    >
      <span className={styles.icon}>
        <Icon size={18} strokeWidth={1.8} aria-hidden />
      </span>
      <span className={styles.words}>
        <span className={styles.title} title={title}>
          {title}
        </span>
        <span className={styles.meta}>
          {status ? (
            <span className={styles.status} data-working={!isFinished || undefined}>
              {status}
            </span>
          ) : null}
          {details.filter(Boolean).map((detail) => (
            <span key={detail}>{detail}</span>
          ))}
        </span>
      </span>
      {badge ?? <ArrowUpRight className={styles.arrow} size={16} aria-hidden />}
    </GeneralPressable>
  );
}
