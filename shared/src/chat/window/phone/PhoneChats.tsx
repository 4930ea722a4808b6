import { useNavigationContext } from '@/navigation/navigation-context';
import { MobileChatDetail } from './MobileChatDetail';
import { MobileChatList } from './MobileChatList';
import { MobileChatMenu } from './MobileChatMenu';
import styles from './phone.module.css';

/** The chats of a phone-wide page: a list, one chat, and over it what the chat has produced. */
export function PhoneChats({ isAuthed }: { isAuthed: boolean }) {
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  if (view === 'list') return <MobileChatList />;
  return (
    <>
      <MobileChatDetail isAuthed={isAuthed} />
      {view === 'menu' ? (
        <div className={styles.over}>
          <MobileChatMenu />
        </div>
      ) : null}
    </>
  );
}
