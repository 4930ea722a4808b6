import { useCallback, useDeferredValue } from 'react';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { laterPart } from '@/platform/later-part';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useSidebarRules } from './entries/use-sidebar-rules';
import { DockedPanel } from './frame/DockedPanel';
import { Rail } from './frame/Rail';
import styles from './frame/frame.module.css';
import { SidebarProvider, useSidebar, useSidebarStore } from './sidebar-store';
import { useMainSidebarVisibility } from './visibility';

const InboxWatch = laterPart(async () => (await import('../inbox/InboxWatch')).InboxWatch);
const NoticeStack = laterPart(async () => (await import('./notices/NoticeStack')).NoticeStack);
const SidebarDialogs = laterPart(async () => (await import('./dialogs/SidebarDialogs')).SidebarDialogs);
const FavoritesSidebar = laterPart(async () => (await import('./chats/FavoritesSidebar')).FavoritesSidebar);

interface UnifiedSidebarProps {
  /** Starts a new chat. If missing, the button is hidden. */
  onNewChat?: () => void;
}

/** The left column of a wide window: areas, chats, account, and the account's dialogs. */
export const UnifiedSidebar = ({ onNewChat }: UnifiedSidebarProps) => (
  <SidebarProvider>
    <Sidebar onNewChat={onNewChat} />
  </SidebarProvider>
);

function Sidebar({ onNewChat }: { onNewChat: (() => void) | undefined }) {
  const store = useSidebarStore();
  const showsFavorites = useNavigationContext((state) => state.isFavoriteMode);
  const setUnreadCount = useCallback((unreadMessages: number) => store.setState({ unreadMessages }), [store]);
  useSidebarRules();
  // At startup the page renders first, the column's content right after it.
  const isReady = useDeferredValue(true, false);
  return (
    <>
      <InboxWatch onUnreadCountChange={setUnreadCount} />
      {showsFavorites ? (
        <FavoritesSidebar />
      ) : (
        <>
          {isReady ? <Column onNewChat={onNewChat} /> : <EmptyColumn />}
          <NoticeStack />
        </>
      )}
      <SidebarDialogs hidden={showsFavorites} />
    </>
  );
}

/** Reserves the column's width until its content renders. */
function EmptyColumn() {
  const { visible } = useMainSidebarVisibility();
  const width = useSidebar((state) => state.width);
  return visible ? <div className={styles.docked} style={{ width }} /> : <div className={styles.rail} />;
}

function Column({ onNewChat }: { onNewChat: (() => void) | undefined }) {
  const { visible } = useMainSidebarVisibility();
  // The case preview needs the space of the rail.
  const isCovered = useNavigationUIContext((state) => state.casePreviewOpen);
  if (visible) return <DockedPanel onNewChat={onNewChat} />;
  return isCovered ? null : <Rail />;
}
