import { useDeferredValue, useEffect, useMemo } from 'react';
import { LoadFailure } from '@/design/controls/loading';
import { useStableList } from '@/design/screen';
import { announce } from '@/platform/announce';
import { keepRowOrder } from '@/platform/keep-order';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { useSelectedMember } from '@/navigation/use-selected-member';
import { useSidebar } from '../sidebar-store';
import { buildGroupedChatListRows } from './chat-rows';
import { ChatList } from './ChatList';
import styles from './chats.module.css';
import { selectChats } from './select-chats';

/** The chat list with the search applied. Administrators see one member's chats at a time, at first their own. */
export function ChatNav() {
  const chats = useNavigationContext((state) => state.conversations);
  const isLoaded = useNavigationContext((state) => state.chatListLoaded);
  const hasFailed = useNavigationContext((state) => state.chatListFailed);
  const refresh = useNavigationContext((state) => state.refreshConversations);
  const memberId = useSelectedMember();
  const search = useDeferredValue(useSidebar((state) => state.search));
  const matchingChats = useMemo(
    () => selectChats(chats, { search, memberId, showsNewChat: false }),
    [chats, search, memberId],
  );
  // A chat with a new question moves to the top once the service responds, but not while the pointer is over
  // the list.
  const { shown, hoverProps } = useStableList<readonly ChatConversation[]>(matchingChats, {
    key: `${memberId}|${search}`,
    keep: keepRowOrder,
  });
  const rows = useMemo(() => buildGroupedChatListRows(shown), [shown]);
  const emptyText = search ? '没有找到相关对话' : '还没有对话';
  const isEmpty = matchingChats.length === 0;
  const resultText = isEmpty ? emptyText : `找到 ${matchingChats.length} 个对话`;
  useEffect(() => {
    if (!search) return;
    // Announces the result after the user stops typing.
    const timer = setTimeout(() => announce(resultText), 600);
    return () => clearTimeout(timer);
  }, [search, resultText]);
  return (
    <>
      {hasFailed ? <LoadFailure text="对话列表加载失败" onRetry={() => refresh(false)} /> : null}
      <ChatList rows={rows} hoverProps={hoverProps} />
      {isEmpty && !hasFailed ? <p className={styles.note}>{isLoaded ? emptyText : '加载中...'}</p> : null}
    </>
  );
}
