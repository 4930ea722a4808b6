import { Mail } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { useQuickStartPlace } from './context';
import styles from './quick-start.module.css';

/** An assistant can be prepared without a mailbox, but sends nothing. */
export function MailboxMissing({ text, action }: { text: string; action: string }) {
  const { sources, openMailboxes } = useQuickStartPlace();
  if (!sources.readiness.data || sources.hasMailbox) return null;
  return (
    <div className={styles.mailbox}>
      <Mail size={16} aria-hidden />
      <p>{text}</p>
      <Button size="small" onClick={openMailboxes}>
        {action}
      </Button>
    </div>
  );
}
