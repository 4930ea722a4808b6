import { useDeferredValue, useMemo } from 'react';
import { isDesktopHost } from '@/platform/platform';
import { useNavigationContext } from '../../navigation/navigation-store';
import { isOrganizationAdmin } from '../organization-role';
import { useSidebar } from '../sidebar-store';
import { buildGroupedChatListRows } from './chat-rows';
import { ChatList } from './ChatList';
import styles from './chats.module.css';
import { selectChats } from './select-chats';
import { LoadFailure } from '../LoadFailure';

/** The chats as searched for. An administrator sees one member's at a time, at first their own. */
export function ChatNav() {
  const chats = useNavigationContext((state) => state.conversations);
  const isLoaded = useNavigationContext((state) => state.chatListLoaded);
  const hasFailed = useNavigationContext((state) => state.chatListFailed);
  const isLoading = useNavigationContext((state) => state.chatListLoading);
  const refresh = useNavigationContext((state) => state.refreshConversations);
  const memberId = useNavigationContext(({ userInfo, selectedOrgMemberUserId }) =>
    isOrganizationAdmin(userInfo) ? (selectedOrgMemberUserId ?? userInfo?.user_id ?? null) : null,
  );
  const search = useDeferredValue(useSidebar((state) => state.search));
  const rows = useMemo(
    () => buildGroupedChatListRows(selectChats(chats, { search, memberId, isDesktop: isDesktopHost() })),
    [chats, search, memberId],
  );
  return (
    <>
      {hasFailed && !isLoading ? (
        <LoadFailure text="对话列表加载失败" onRetry={() => void refresh(false)} />
      ) : null}
      {isLoading && !isLoaded && !hasFailed ? <p className={styles.note}>加载中...</p> : null}
      {rows.length === 0 && search ? <p className={styles.note}>没有找到相关对话</p> : null}
      <ChatList rows={rows} />
    </>
  );
}
