import { ArrowLeft } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { LoadFailure } from '@/design/controls/loading';
import { GeneralPressable } from '@/design/controls/pressable';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import type { FavoriteGroup } from '@/navigation/types';
import { ScrollerContext } from '../frame/ScrollingBody';
import { useSidebar } from '../sidebar-store';
import { MAX_UNVIRTUALIZED_ROWS } from './ChatList';
import styles from './chats.module.css';
import { LongList } from './LongList';

const ROW_HEIGHT = 42;

/** Replaces the sidebar with groups of favourite messages, each of which opens its chat. */
export function FavoritesSidebar() {
  const navigationStore = navigationContext.useStoreApi();
  const section = useSidebar((state) => state.activeMainNav);
  const groups = useNavigationContext((state) => state.favoriteChatGroups);
  const isLoading = useNavigationContext((state) => state.favoriteGroupsLoading);
  const hasFailed = useNavigationContext((state) => state.favoriteGroupsFailed);
  const openId = useNavigationContext((state) => state.selectedGroupId);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const leave = () => navigationStore.getState().setIsFavoriteMode(false);

  // Favourites belong to the chat area and close when the user changes to another one.
  const hasOpenedInChats = useRef(false);
  useEffect(() => {
    if (section === 'chat') hasOpenedInChats.current = true;
    else if (hasOpenedInChats.current) navigationStore.getState().setIsFavoriteMode(false);
    else navigation.navigate(ROUTES.CHAT);
  }, [section, navigationStore]);

  // The menu that had the focus was removed together with the sidebar.
  const back = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (document.activeElement === document.body) back.current?.focus({ preventScroll: true });
  }, []);

  const open = ({ id, meta }: FavoriteGroup) => {
    const { setSelectedGroupId, handlerSelectConversationById } = navigationStore.getState();
    setSelectedGroupId(id);
    // Also works for chats that are not in the list.
    if (meta?.chat_id) handlerSelectConversationById(meta.chat_id);
  };
  const renderGroup = (group: FavoriteGroup) => (
    <GeneralPressable
      key={group.id}
      className={styles.group}
      focusRing="inset"
      hoverEnabled={group.id !== openId}
      webDomProps={{ 'aria-current': group.id === openId || undefined }}
      onPress={() => open(group)}
    >
      {group.name}
    </GeneralPressable>
  );
  return (
    <nav className={styles.favorites} aria-label="收藏夹">
      <header>
        <GeneralPressable ref={back} className={styles.back} accessibilityLabel="返回" onPress={leave}>
          <ArrowLeft size={18} aria-hidden />
        </GeneralPressable>
        <h2>收藏夹</h2>
      </header>
      <div className={styles.groups} ref={setScroller}>
        {hasFailed && !isLoading ? (
          <LoadFailure
            text="收藏夹加载失败"
            onRetry={() => void navigationStore.getState().refreshFavoriteGroups()}
          />
        ) : null}
        {groups.length === 0 && isLoading ? <p className={styles.note}>加载中...</p> : null}
        {groups.length === 0 && !isLoading && !hasFailed ? (
          <p className={styles.note}>还没有收藏。在对话里选中消息即可收藏。</p>
        ) : null}
        {groups.length > MAX_UNVIRTUALIZED_ROWS
          ? scroller && (
              <ScrollerContext value={scroller}>
                <LongList rows={groups} estimateHeight={() => ROW_HEIGHT} renderRow={renderGroup} />
              </ScrollerContext>
            )
          : groups.map(renderGroup)}
      </div>
    </nav>
  );
}
