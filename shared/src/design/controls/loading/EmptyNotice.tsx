import { Inbox } from 'lucide-react';
import styles from './content-notice.module.css';

/** Stands where a list was read and holds nothing. */
export const EmptyNotice = ({ text }: { text: string }) => (
  <div className={styles['whole']}>
    <Inbox size={28} strokeWidth={1.4} aria-hidden />
    <p>{text}</p>
  </div>
);
