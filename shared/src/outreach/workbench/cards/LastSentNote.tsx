import { Clock } from 'lucide-react';
import type { LastSentBadge } from '../model/step-labels';
import styles from './last-sent.module.css';

/** When a person was last written to, so that nobody writes twice in a day without wanting to. */
export const LastSentNote = ({ badge: { label, tone } }: { badge: LastSentBadge }) => (
  <span className={styles.note} data-tone={tone}>
    <Clock size={12} aria-hidden />
    {label}
  </span>
);
