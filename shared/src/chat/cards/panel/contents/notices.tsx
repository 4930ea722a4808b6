import { CircleAlert, Inbox } from 'lucide-react';
import { Spinner } from '@/design/controls/loading';
import styles from './notices.module.css';

/** What stands in a tab whose content is not there. */
export function Waiting({ text }: { text: string }) {
  return (
    <div className={styles.notice} role="status">
      <Spinner size={24} />
      <p>{text}</p>
    </div>
  );
}

export function Nothing({ text }: { text: string }) {
  return (
    <div className={styles.notice}>
      <Inbox size={28} strokeWidth={1.4} aria-hidden />
      <p>{text}</p>
    </div>
  );
}

export function Failed({
  text,
  onRetry,
  isSmall = false,
}: {
  text: string;
  onRetry: () => void;
  /** Over content that is still there. */
  isSmall?: boolean;
}) {
  return (
    <div className={isSmall ? styles.line : styles.notice} role="alert">
      <CircleAlert size={isSmall ? 16 : 28} strokeWidth={isSmall ? 1.8 : 1.4} aria-hidden />
      <p>{text}</p>
      <button type="button" onClick={onRetry}>
        重试
      </button>
    </div>
  );
}
