import { ControlGroup } from '@/design/controls/group';
import { Tooltip } from '@/design/controls/tooltip';
import { OUTREACH_WORKBENCH_TABS } from '../../workbench-url';
import { resolveWorkbenchActionableCount } from '../model/counts';
import type { OutreachWorkbenchTabHeaderProps } from './props';
import styles from './tab-header.module.css';

/** The main tabs of the outreach page, with the number of pending items. */
export function OutreachWorkbenchTabHeader(props: OutreachWorkbenchTabHeaderProps) {
  const { activeTab, onTabChange, agents, unreadReplyCount } = props;
  const counts: Record<string, number> = {
    workbench: resolveWorkbenchActionableCount(agents),
    email_records: unreadReplyCount,
  };
  return (
    <ControlGroup label="智能触达" className={styles.tabs}>
      {OUTREACH_WORKBENCH_TABS.map(({ key, label }) => {
        const count = counts[key] ?? 0;
        const unreadText = key === 'email_records' && count > 0 ? `${count} 条未读客户回复` : '';
        return (
          <Tooltip key={key} content={unreadText && `${unreadText}，点开查看`} placement="bottom" delay={300}>
            <button
              type="button"
              data-counts={key in counts || undefined}
              aria-pressed={key === activeTab}
              aria-label={unreadText ? `${label}，${unreadText}` : label}
              onClick={() => onTabChange(key)}
            >
              {label}
              {count > 0 ? <b>{count > 99 ? '99+' : count}</b> : null}
            </button>
          </Tooltip>
        );
      })}
    </ControlGroup>
  );
}
