import { CirclePause, Clock, Send, type LucideIcon } from 'lucide-react';
import styles from './empty.module.css';
import type { OutreachWorkbenchStatusEmptyProps } from './props';

type Status = OutreachWorkbenchStatusEmptyProps['status'];
const STATUS_COPY: Record<Status, string> = {
  pending_approval: '暂无待审批的触达任务',
  in_progress: '暂无已审批的触达任务',
  paused: '暂无已被暂停的触达任务',
};
const STATUS_ICONS: Record<Status, LucideIcon> = {
  pending_approval: Clock,
  in_progress: Send,
  paused: CirclePause,
};

export function OutreachWorkbenchStatusEmpty({ status, compact }: OutreachWorkbenchStatusEmptyProps) {
  const Icon = STATUS_ICONS[status];
  return (
    <div className={styles.status} data-compact={compact || undefined}>
      <span>
        <Icon size={18} aria-hidden />
      </span>
      {STATUS_COPY[status]}
    </div>
  );
}
