import { useScreenFlag } from '@/design/theme';
import { OrganizationInvitation } from '@/shell/frame/OrganizationInvitation';
import { PhoneBinding } from '@/shell/frame/SidebarFrame';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ChatWindow } from '../ChatWindow';
import { MobileChatList } from './MobileChatList';
import { MobileChatMenu } from './MobileChatMenu';
import styles from './phone.module.css';

/** The chats of a phone-wide page: a list, one chat, and over it what the chat has produced. */
export function PhoneChats({ isAuthed }: { isAuthed: boolean }) {
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  const conversation = useNavigationContext((state) => state.selectedConversation);
  // Whoever has yet to give a phone number is asked for that first.
  const hasPhone = useNavigationContext((state) => Boolean(state.userInfo?.phone));
  const isTiny = useScreenFlag((screen) => screen.width < 360);
  if (view === 'list') return <MobileChatList />;
  return (
    <>
      <ChatWindow
        isSending={false}
        isAuthed={isAuthed}
        selectedConvo={conversation}
        isMobile
        isVerySmallScreen={isTiny}
      />
      <PhoneBinding isSheet />
      {hasPhone ? <OrganizationInvitation /> : null}
      {view === 'menu' ? (
        <div className={styles.over}>
          <MobileChatMenu />
        </div>
      ) : null}
    </>
  );
}
