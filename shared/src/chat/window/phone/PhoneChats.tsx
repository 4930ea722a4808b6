import { useNavigationContext } from '@/navigation/navigation-context';
import { MobileChatDetail } from './MobileChatDetail';
import { MobileChatList } from './MobileChatList';
import { MobileChatMenu } from './MobileChatMenu';
import styles from './phone.module.css';

/** Chats on phones: the list, an open chat, and the menu with its results. */
export function PhoneChats() {
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  if (view === 'list') return <MobileChatList />;
  return (
    <>
      <MobileChatDetail />
      {view === 'menu' ? (
        <div className={styles.over}>
          <MobileChatMenu />
        </div>
      ) : null}
    </>
  );
}
