import { ChevronRight, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { ContentCard } from '@/design/screen';
import styles from './phone-rows.module.css';

/** A list of large rows that open something. */
export const PhoneRows = ({ label, children }: { label: string; children: ReactNode }) => (
  <ContentCard holdsRows>
    <ul className={styles.rows} aria-label={label}>
      {children}
    </ul>
  </ContentCard>
);

interface PhoneRowProps {
  name: string;
  Icon?: LucideIcon;
  /** The current value, at the right. */
  value?: ReactNode;
  /** The action for the value, such as "解绑". */
  hint?: string | undefined;
  isDanger?: boolean;
  disabled?: boolean;
  onOpen: () => unknown;
}

export const PhoneRow = ({ name, Icon, value, hint, isDanger, disabled, onOpen }: PhoneRowProps) => (
  <li className={styles.row}>
    <button type="button" data-danger={isDanger} disabled={disabled} onClick={() => onOpen()}>
      {Icon ? <Icon size={20} aria-hidden /> : null}
      <span className={styles.name}>{name}</span>
      {value ? <span className={styles.value}>{value}</span> : null}
      {hint ? <span className={styles.hint}>{hint}</span> : null}
      <ChevronRight className={styles.chevron} size={16} aria-hidden />
    </button>
  </li>
);

export const NewsDot = () => <i className={styles.news} role="img" aria-label="有新版本" />;
