import { ShieldAlert, ShieldCheck, ShieldQuestionMark } from 'lucide-react';
import { getEmailStatusLabel } from './email-status';
import styles from './status.module.css';

const ICONS = { valid: ShieldCheck, invalid: ShieldAlert };

/** The result of verifying an address. */
export function StatusMark({ status }: { status: string }) {
  const Icon = (ICONS as Partial<Record<string, typeof ShieldCheck>>)[status] ?? ShieldQuestionMark;
  return (
    <span className={styles.mark} data-status={status}>
      <Icon size={16} aria-hidden />
      {getEmailStatusLabel(status)}
    </span>
  );
}
