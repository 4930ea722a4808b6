import { Inbox } from 'lucide-react';
import type { ReactNode } from 'react';
import styles from './content-notice.module.css';

/** Stands where a list was read and holds nothing; may bring the button that fills it. */
export const EmptyNotice = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div className={styles['whole']}>
    <Inbox size={28} strokeWidth={1.4} aria-hidden />
    <p>{text}</p>
    {children}
  </div>
);
