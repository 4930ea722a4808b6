import { classes } from '@/design/controls/style';
import styles from './status-pill.module.css';

interface EmailRecordStatusPillProps {
  /** "unread", "replied", "opened", "bounced" and "failed" have their own colours. */
  status: string | undefined;
  label: string | undefined;
  size?: 'list' | 'detail';
  variant?: 'soft' | 'solid';
  dot?: boolean;
}

export const EmailRecordStatusPill = (props: EmailRecordStatusPillProps) => {
  const { status, label, size = 'list', variant = 'soft', dot = false } = props;
  return (
    <span className={classes(styles.pill, styles[size], styles[variant])} data-status={status}>
      {dot ? <i aria-hidden /> : null}
      {label}
    </span>
  );
};
