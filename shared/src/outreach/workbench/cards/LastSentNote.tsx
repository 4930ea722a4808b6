import { Clock } from 'lucide-react';
import type { LastSentBadge } from '../model/step-labels';
import styles from './last-sent.module.css';

/** Shows when the contact last got a mail, to avoid two mails in one day. */
export const LastSentNote = ({ badge: { label, tone } }: { badge: LastSentBadge }) => (
  <span className={styles.note} data-tone={tone}>
    <Clock size={12} aria-hidden />
    {label}
  </span>
);
