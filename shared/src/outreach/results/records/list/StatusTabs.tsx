import { ControlGroup } from '@/design/controls/group';
import { formatUnreadReplyHint } from '../../record/counts';
import { EMAIL_RECORD_STATUS_TABS } from '../../record/status';
import styles from './status-tabs.module.css';

/** The mails of each status that match the other filters; undefined while unknown. */
type StatusCounts = Partial<Record<string, number>> | undefined;
const statusCountLabel = (counts: StatusCounts, key: string): string =>
  counts ? String(counts[key] ?? 0) : '—';

interface StatusTabsProps {
  status: string;
  counts: StatusCounts;
  /** Unread replies to the mails that match all filters, including the status. */
  filteredUnreadCount: number;
  onStatusChange: (status: string) => void;
}

/** Tabs by status. A dot marks 未读 if it contains any mail, and 回复 if any of the listed mails has an unread reply. */
export function StatusTabs({ status, counts, filteredUnreadCount, onStatusChange }: StatusTabsProps) {
  const hasUnreadReplies = filteredUnreadCount > 0;
  const hasDot: Partial<Record<string, boolean>> = {
    unread: (counts?.['unread'] ?? filteredUnreadCount) > 0,
    replied: hasUnreadReplies,
  };
  return (
    <ControlGroup role="tablist" label="发信状态" className={styles.tabs}>
      {EMAIL_RECORD_STATUS_TABS.map(({ key, label }) => (
        <button
          key={key}
          type="button"
          role="tab"
          aria-selected={key === status}
          aria-label={
            hasDot[key] && hasUnreadReplies
              ? `${label}，${formatUnreadReplyHint(filteredUnreadCount)}`
              : label
          }
          data-key={key}
          data-dot={hasDot[key] || undefined}
          onClick={() => onStatusChange(key)}
        >
          {label}
          <span>{statusCountLabel(counts, key)}</span>
        </button>
      ))}
    </ControlGroup>
  );
}
