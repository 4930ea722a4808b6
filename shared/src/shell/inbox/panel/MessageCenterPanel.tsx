import { memo, useState } from 'react';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { FilterTabs, useStableList } from '@/design/screen';
import { useOutreachContext } from '@/outreach/store';
import { keepRowOrder } from '@/platform/keep-order';
import { useTimeText } from '@/platform/time';
import type { InboxMessage } from '../api';
import { groupByDay } from './group-by-day';
import { MarkReadButton } from './MarkReadButton';
import { MessageCard, type MessageActions } from './MessageCard';
import styles from './panel.module.css';

interface MessageCenterPanelProps extends MessageActions {
  unreadCount: number;
  readCount: number;
  unreadItems: readonly InboxMessage[];
  readItems: readonly InboxMessage[];
  onMarkAllRead: () => unknown;
  hideTitle?: boolean;
  /** No load has finished yet. */
  loading: boolean;
  /** The last refresh failed, so the lists may be outdated. */
  failed: boolean;
  onRetry: () => unknown;
}

const TABS = [
  { key: 'unread', label: '未读通知', empty: '暂无未读通知' },
  { key: 'read', label: '已读通知', empty: '暂无已读通知' },
] as const;

/** The user's messages as a page. */
export const MessageCenterPanel = memo(function MessageCenterPanel({
  unreadCount,
  readCount,
  unreadItems,
  readItems,
  onMarkAllRead,
  hideTitle = false,
  loading,
  failed,
  onRetry,
  ...actions
}: MessageCenterPanelProps) {
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('unread');
  // Re-renders after midnight, when today's messages become yesterday's.
  useTimeText(() => new Date().toDateString());
  // While loading or after a failure, 0 may be wrong and is not shown.
  const loadedCount = (count: number) => (count || !(loading || failed) ? count : undefined);
  const counts = { unread: loadedCount(unreadCount), read: loadedCount(readCount) };
  // While the pointer is over the list, new messages go to the end of their day, so that no row moves under a
  // press.
  const { shown: items, hoverProps } = useStableList(tab === 'unread' ? unreadItems : readItems, {
    key: tab,
    keep: keepRowOrder,
  });
  const isComplete = !items.length || (counts[tab] ?? 0) <= items.length;
  const emptyText = TABS.find(({ key }) => key === tab)?.empty ?? '';
  return (
    <section className={styles.panel} aria-label="消息中心">
      {hideTitle ? null : <h1>消息中心</h1>}
      <div className={styles.bar}>
        <FilterTabs
          label="通知"
          chosen={tab}
          onChoose={setTab}
          tabs={TABS.map(({ key, label }) => ({ key, label, count: counts[key] }))}
        />
        {tab === 'unread' && unreadCount > 0 ? (
          <MarkReadButton
            className={styles.all}
            text="全部标记为已读"
            iconSize={16}
            onPress={onMarkAllRead}
          />
        ) : null}
      </div>
      <div className={styles.list} role="tabpanel" key={tab} {...hoverProps}>
        {failed ? <LoadFailure fills={!items.length} text="加载消息失败" onRetry={onRetry} /> : null}
        {items.length ? <MissingAssistants /> : null}
        {groupByDay(items).map(([day, messages]) => (
          <section key={day}>
            <h2>{day}</h2>
            <ul>
              {messages.map((message) => (
                <MessageCard key={message.id} message={message} {...actions} />
              ))}
            </ul>
          </section>
        ))}
        {isComplete ? null : (
          <p className={styles.older}>
            这里只列出最近 {items.length} 条{tab === 'unread' ? '，标为已读后会列出更早的' : ''}
          </p>
        )}
        {items.length || failed ? null : loading ? (
          <LoadingComponent isModal={false} />
        ) : (
          <EmptyNotice text={emptyText} />
        )}
      </div>
    </section>
  );
});

/** Messages show the names of the assistants, which other screens load. */
function MissingAssistants() {
  const hasFailed = useOutreachContext((state) => state.agentsFailure !== null && !state.agents.length);
  const refresh = useOutreachContext((state) => state.refreshAgents);
  return hasFailed ? <LoadFailure text="触达助手名称加载失败" onRetry={refresh} /> : null;
}
