import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralPopover } from '@/design/controls/popover';
import { formatUnreadReplyHint } from '../../record/counts';
import styles from './list.module.css';

/** Marks all replies as read after a confirmation, since this cannot be undone. */
export function MarkAllRead({
  count,
  onMarkAllRepliesRead,
}: {
  count: number;
  onMarkAllRepliesRead: (confirmedCount: number) => void;
}) {
  const [isOpen, setOpen] = useState(false);
  if (count <= 0) return null;
  const hint = formatUnreadReplyHint(count);
  return (
    <GeneralPopover
      visible={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      content={
        <div className={styles.confirm} role="dialog" aria-label="全部标为已读？">
          <h3>全部标为已读？</h3>
          <p>{hint}将不再显示「未读」，此操作不可撤销。</p>
          <div>
            <Button size="small" onClick={() => setOpen(false)}>
              取消
            </Button>
            <Button
              size="small"
              tone="primary"
              onClick={() => {
                setOpen(false);
                onMarkAllRepliesRead(count);
              }}
            >
              全部已读
            </Button>
          </div>
        </div>
      }
    >
      <Button
        tone="quiet"
        size="small"
        aria-label={`全部标为已读，${hint}`}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        全部已读 ({count})
      </Button>
    </GeneralPopover>
  );
}
