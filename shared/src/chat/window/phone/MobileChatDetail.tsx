import { useScreenFlag } from '@/design/theme';
import { OrganizationInvitation } from '@/shell/frame/OrganizationInvitation';
import { PhoneBinding } from '@/shell/frame/SidebarFrame';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ChatWindow } from '../ChatWindow';

/** The open chat on a phone-wide page, with what asks for its user's attention there. */
export function MobileChatDetail({ isAuthed }: { isAuthed: boolean }) {
  const conversation = useNavigationContext((state) => state.selectedConversation);
  // Whoever has yet to give a phone number is asked for that first.
  const hasPhone = useNavigationContext((state) => Boolean(state.userInfo?.phone));
  const isTiny = useScreenFlag((screen) => screen.width < 360);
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
    </>
  );
}
