import { MessageCirclePlus, Search } from 'lucide-react';
import { Suspense, useEffect, useMemo, useState } from 'react';
import { PointsBadge } from '@/credit/phone/PointsBadge';
import { GeneralSearchInput } from '@/design/controls/field';
import { LoadFailure } from '@/design/controls/loading';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { isNewChat } from '@/navigation/new-chat';
import { useSelectedMember } from '@/navigation/use-selected-member';
import {
  buildGroupedChatListRows,
  countChatListConversations,
  type ChatListRow,
} from '@/shell/sidebar/chats/chat-rows';
import { LongChatList, MAX_UNVIRTUALIZED_ROWS } from '@/shell/sidebar/chats/ChatList';
import { MemberFilter } from '@/shell/sidebar/chats/MemberFilter';
import { selectChats } from '@/shell/sidebar/chats/select-chats';
import { ScrollerContext } from '@/shell/sidebar/frame/ScrollingBody';
import { MobileChatRow } from './MobileChatRow';
import styles from './phone.module.css';

const estimateHeight = (row: ChatListRow | undefined): number => (row?.rowType === 'conversation' ? 68 : 34);

/** The user's chats on phones: pinned ones first, then the newest. */
export function MobileChatList() {
  const navigationStore = navigationContext.useStoreApi();
  const chats = useNavigationContext((state) => state.conversations);
  const memberId = useSelectedMember();
  const showsAnother = useNavigationContext((state) => state.selectedOrgMemberUserId !== null);
  const openId = useNavigationContext((state) => state.selectedConversationId);
  const isLoading = useNavigationContext((state) => state.chatListLoading && !state.chatListLoaded);
  const hasFailed = useNavigationContext((state) => state.chatListFailed && !state.chatListLoading);
  const [search, setSearch] = useState<string | null>(null);
  const rows = useMemo(
    () =>
      buildGroupedChatListRows(selectChats(chats, { search: search ?? '', memberId, showsNewChat: true })),
    [chats, search, memberId],
  );
  const isOnlyChat = countChatListConversations(rows) <= 1;
  // The row of the unsaved chat is empty beside others, but would take space in a virtual list.
  const longRows = useMemo(
    () =>
      rows.length > MAX_UNVIRTUALIZED_ROWS
        ? rows.filter(({ id }) => typeof id === 'string' || !isNewChat(id))
        : null,
    [rows],
  );
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const renderRow = (row: ChatListRow) =>
    row.rowType === 'section-header' ? (
      <h2 key={row.id}>{row.title}</h2>
    ) : (
      <MobileChatRow key={row.id} chat={row.item} isOpen={row.id === openId} isOnlyChat={isOnlyChat} />
    );
  // Favourites opened before a rotation would hide the composer of each chat opened here.
  useEffect(() => navigationStore.getState().setIsFavoriteMode(false), [navigationStore]);

  return (
    <div className={styles.page}>
      {search === null ? (
        <GeneralMobileHeader
          title="对话"
          minHeight={56}
          showBackButton={false}
          leftActions={<PointsBadge />}
          rightActions={
            <div className={styles.headerActions}>
              <button type="button" aria-label="搜索" onClick={() => setSearch('')}>
                <Search size={20} strokeWidth={1.75} aria-hidden />
              </button>
              <button
                type="button"
                aria-label="新对话"
                onClick={() => navigationStore.getState().handleNewChat()}
              >
                <MessageCirclePlus size={20} strokeWidth={1.75} aria-hidden />
              </button>
            </div>
          }
        />
      ) : (
        <div className={styles.search}>
          {/* oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just pressed the search button */}
          <GeneralSearchInput value={search} onChangeText={setSearch} placeholder="搜索对话..." autoFocus />
          <button type="button" onClick={() => setSearch(null)}>
            取消
          </button>
        </div>
      )}
      {/* A member selected in the prospect list also applies here; this shows whose chats are listed, and can
          reset it. */}
      {showsAnother ? (
        <div className={styles.member}>
          <MemberFilter placeholder="查看其他成员对话" />
        </div>
      ) : null}
      <div className={styles.list} ref={setScroller}>
        {hasFailed ? (
          <LoadFailure
            text="对话列表加载失败"
            onRetry={() => void navigationStore.getState().refreshConversations(false)}
          />
        ) : null}
        {isLoading && isOnlyChat ? <p className={styles.none}>会话列表加载中...</p> : null}
        {longRows
          ? scroller && (
              <ScrollerContext value={scroller}>
                <Suspense>
                  <LongChatList rows={longRows} estimateHeight={estimateHeight} renderRow={renderRow} />
                </Suspense>
              </ScrollerContext>
            )
          : rows.map(renderRow)}
      </div>
    </div>
  );
}
