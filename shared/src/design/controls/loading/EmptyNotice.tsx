import { Inbox } from 'lucide-react';
import type { ReactNode } from 'react';
import styles from './content-notice.module.css';

/** Shown in place of an empty list; children may offer a button to add the first entry. */
export const EmptyNotice = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div className={styles['whole']}>
    <Inbox size={28} strokeWidth={1.4} aria-hidden />
    <p>{text}</p>
    {children}
  </div>
);
