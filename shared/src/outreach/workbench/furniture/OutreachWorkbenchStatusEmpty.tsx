/*
 * Tells the user that no outreach task has the chosen status, with a text and an icon for each
 * status.
 */
import { CirclePause, Clock, Send, type LucideIcon } from 'lucide-react';
import styles from './empty.module.css';
import type { OutreachWorkbenchStatusEmptyProps } from './props';

/**
 * The Record type demands an entry for each status, so adding one to the props fails to compile
 * until it is listed here.
 */
const OF_STATUS: Record<OutreachWorkbenchStatusEmptyProps['status'], [text: string, Icon: LucideIcon]> = {
  pending_approval: ['暂无待审批的触达任务', Clock],
  in_progress: ['暂无已审批的触达任务', Send],
  paused: ['暂无已被暂停的触达任务', CirclePause],
};

export function OutreachWorkbenchStatusEmpty({ status, compact }: OutreachWorkbenchStatusEmptyProps) {
  const [text, Icon] = OF_STATUS[status];
  return (
    <div className={styles.status} data-compact={compact || undefined}>
      <span>
        <Icon size={18} aria-hidden />
      </span>
      {text}
    </div>
  );
}
