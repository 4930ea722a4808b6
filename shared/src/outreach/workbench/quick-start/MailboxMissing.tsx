import { Mail } from 'lucide-react';
import { loadedData } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { useQuickStartContext } from './context';
import styles from './quick-start.module.css';

/** Notes that the user has no mailbox. The assistant can be created, but sends nothing until one is connected. */
export function MailboxMissing({ text, action }: { text: string; action: string }) {
  const { sources, openMailboxes } = useQuickStartContext();
  if (!loadedData(sources.readiness) || sources.hasMailbox) return null;
  return (
    <div className={styles.notice} data-warning>
      <Mail size={16} aria-hidden />
      <p>{text}</p>
      <Button size="small" onClick={openMailboxes}>
        {action}
      </Button>
    </div>
  );
}
